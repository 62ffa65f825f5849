/*
 * Tests BuilderData against a fake backend that fails once and then gives the same sparse reply.
 * One test walks through failure, retry, filled-in lists and copying, and its steps build on each
 * other because they share one instance.
 */
import { TestBed } from '@angular/core/testing';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { BuilderData } from './builder-data';

it('asks again after a failure only, fills in lists, and gives copies of the wire reels', async () => {
  const reels = { Name: 'Wire Reels', SingleReel: { RunFields: [], WireFields: [], GroundWireFields: [] } };
  const colour = { ColorValues: [{ Name: 'Red' }] };
  const reply = {
    Categories: [{ Name: 'Conduit', Attributes: [{ Name: 'Size' }], ProductGroups: [{ Name: 'Bends' }] }],
    WireReelCategory: { ...reels, ParallelReel: { Groups: [{ Fields: [colour] }] } },
  };
  const apex = vi.fn().mockRejectedValueOnce(new Error('no answer')).mockResolvedValue(reply);
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex } },
      { provide: GeneralDataService, useValue: { getWebsite: () => ({ Id: 'w' }) } },
    ],
  });
  const builder = TestBed.inject(BuilderData);
  // The first request fails, and the failure must reach the caller and not be kept.
  await expect(builder.load()).rejects.toThrow('no answer');
  const copy = (await builder.getWireReels())!;
  expect(copy.ParallelReel.Groups[0].Fields[0].Values).toEqual([{ Name: 'Red' }]);
  // Changes the copy on purpose; the next line shows that the stored category still has its name.
  copy.Name = '';
  expect((await builder.load()).wireReels!.Name).toBe('Wire Reels');
  expect((await builder.load()).categories).toMatchObject([
    { Attributes: [{ Values: [], ValueIds: [] }], ProductGroups: [{ Products: [] }] },
  ]);
  // One failed call and one that succeeded: the later loads must be answered from what was kept.
  expect(apex).toHaveBeenCalledTimes(2);
});
