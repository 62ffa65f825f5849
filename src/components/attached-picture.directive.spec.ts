import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fileAddress } from '../models/file-address';
import { BackendClient } from '../services/organisation/backend-client';
import { AttachedPictureDirective } from './attached-picture.directive';

@Component({ imports: [AttachedPictureDirective], template: '<img attached [src]="address()" alt="" />' })
class PageComponent {
  readonly address = signal(fileAddress('https://site', '00P1'));
}

describe('an attached picture', () => {
  const attachment = vi.fn();
  const held = new Set<string>();

  beforeEach(() => {
    attachment.mockReset().mockImplementation(async () => new Blob());
    held.clear();
    URL.createObjectURL = () => {
      // Numbered by the fetches so far, so the content of the first fetch gets `blob:1`.
      const address = `blob:${attachment.mock.calls.length}`;
      held.add(address);
      return address;
    };
    URL.revokeObjectURL = (address) => held.delete(address);
    TestBed.configureTestingModule({ providers: [{ provide: BackendClient, useValue: { attachment } }] });
  });

  function open() {
    const fixture = TestBed.createComponent(PageComponent);
    const { address } = fixture.componentInstance;
    TestBed.tick();
    const image: HTMLImageElement = fixture.nativeElement.querySelector('img');
    // The first tick lets the resource see the failure and start loading, the timeout lets the
    // fetch's promises settle, and the second tick puts the new address on the image.
    const fail = async () => {
      image.dispatchEvent(new Event('error'));
      TestBed.tick();
      await new Promise((passed) => setTimeout(passed));
      TestBed.tick();
    };
    return { fixture, address, image, fail };
  }

  it('is fetched with the token once its own address has failed, and no second time', async () => {
    const { address, image, fail } = open();
    expect([image.src, attachment.mock.calls]).toEqual([address(), []]);
    await fail();
    expect([image.src, attachment.mock.calls]).toEqual(['blob:1', [['00P1']]]);
    // Failing again changes nothing, as `hasFailed` is already true and the resource's params stay
    // the same.
    await fail();
    // A new address resets the failure and revokes the old object URL. This one holds no file id,
    // so its own failure starts no fetch and the count stays at 1.
    address.set('https://catalog/wire.svg');
    await fail();
    expect([image.src, attachment.mock.calls.length, held.size]).toEqual([address(), 1, 0]);
  });

  it('is let go of with its page, also where it comes too late', async () => {
    const { fixture, fail } = open();
    await fail();
    expect(held.size).toBe(1);
    fixture.destroy();
    expect(held.size).toBe(0);

    let arrive: (content: Blob) => void = () => {};
    // Keeps the fetch pending until `arrive` is called, so that the page can be destroyed while
    // the picture is loading.
    attachment.mockReturnValue(new Promise<Blob>((arrived) => (arrive = arrived)));
    const late = open();
    await late.fail();
    expect(late.image.style.visibility).toBe('hidden');
    late.fixture.destroy();
    arrive(new Blob());
    await new Promise((passed) => setTimeout(passed));
    // Content that arrives after the page is gone must not get an object URL, since no cleanup
    // would be left to revoke it.
    expect(held.size).toBe(0);
  });
});
