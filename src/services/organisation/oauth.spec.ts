import { TestBed } from '@angular/core/testing';
import { Settings } from '../settings';
import { OAuth } from './oauth';

it('renews a token once for all who need it together', async () => {
  const reply = { access_token: 'new', token_type: 'Bearer', instance_url: 'https://org.example', id: 'a/b/user' };
  const fetched = vi.fn(async () => Response.json(reply));
  vi.stubGlobal('fetch', fetched);
  const current = { loginBaseUrl: 'https://org.example/community', consumerKey: 'key' };
  TestBed.configureTestingModule({ providers: [{ provide: Settings, useValue: { current } }] });
  const oauth = TestBed.inject(OAuth);
  const [one, other] = await Promise.all([oauth.refresh('old'), oauth.refresh('old')]);
  expect([one, fetched.mock.calls.length]).toEqual([other, 1]);
  await oauth.refresh('old');
  expect(fetched).toHaveBeenCalledTimes(2);
  vi.unstubAllGlobals();
});
