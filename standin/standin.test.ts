/*
 * Runs a vitest suite over real HTTP against one server that startStandin opens for the whole run.
 * The helpers at the top build on each other: authorizePath and credentials yield a sign-in,
 * codeOf takes the code out of the redirect, exchange turns it into tokens, and login joins these
 * steps for the tests that need a user. Nearly all the service tests then send the access token
 * through get or post and compare statuses, bodies or later reads. The server keeps its data
 * between requests, so a reset runs before each test, and steps within a test often depend on the
 * ones before them.
 */
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { DEVICE_CALLBACK, STANDIN_CONSUMER_KEY } from './auth';
import { DEMO_USER, PASSWORD } from './seed/people';
import { startStandin, type Standin } from './server';

/**
 * The verifier has 47 characters; PKCE asks for at least 43. Tests send it only at the token
 * exchange, while its hash travels with the authorize request.
 */
const verifier = 'a-verifier-that-is-long-enough-for-the-standard';
/**
 * S256 means the SHA-256 digest in base64url without padding, so 32 bytes become 43 characters.
 * Plain base64 could contain +, / or = and would not match what a server computes from the
 * verifier.
 */
const challenge = createHash('sha256').update(verifier).digest('base64url');

let standin: Standin;
// The void makes the hook resolve to undefined, because vitest treats a function returned from
// beforeAll as a teardown. Nothing may read standin.url before this has run, which is why the
// helpers build their addresses when called and not when the module loads.
beforeAll(async () => void (standin = await startStandin({ root: '/nowhere' })));
afterAll(() => standin.close());
// The promise is returned, so vitest waits for the answer before a test starts. Without the reset,
// tests would depend on their order: one changes the password that login relies on, others delete
// lists, submit carts or move the user to another account.
beforeEach(() => post('/standin/reset'));

/**
 * With redirect set to manual, a 302 comes back as it is and its location can be read. Otherwise
 * fetch would follow the redirect, and the code in the address would be out of reach.
 */
const get = (path: string, token?: string) => fetch(standin.url + path, { headers: bearer(token), redirect: 'manual' });
/**
 * A URLSearchParams body goes out untouched and fetch labels it as a form itself. Any other body
 * becomes JSON and needs its content type set here. With no body, JSON.stringify(undefined) gives
 * undefined, so the request is sent empty.
 */
const post = (path: string, body?: unknown, token?: string) =>
  fetch(standin.url + path, {
    method: 'POST',
    redirect: 'manual',
    headers: {
      ...bearer(token),
      ...(body && !(body instanceof URLSearchParams) ? { 'content-type': 'application/json' } : {}),
    },
    body: body instanceof URLSearchParams ? body : JSON.stringify(body),
  });
/**
 * Gives an empty object when there is no token, so callers can spread or pass the result without a
 * check and no authorization header is sent.
 */
const bearer = (token?: string): Record<string, string> => (token ? { authorization: `Bearer ${token}` } : {});

/**
 * The changes are spread last and therefore replace the defaults, so a test can spoil one
 * parameter of an otherwise valid request. The space in the state is there to be encoded: it
 * travels as a plus sign and has to come back from the redirect as a space.
 */
function authorizePath(changes: Record<string, string> = {}): string {
  const query = {
    response_type: 'code',
    client_id: STANDIN_CONSUMER_KEY,
    redirect_uri: `${standin.url}/`,
    state: 'a state',
    code_challenge: challenge,
    code_challenge_method: 'S256',
    ...changes,
  };
  return `/zuvmobile/services/oauth2/authorize?${new URLSearchParams(query)}`;
}
/**
 * An undefined username also selects the default, which lets login pass its optional argument
 * straight through.
 */
const credentials = (username = DEMO_USER, password = PASSWORD) => new URLSearchParams({ username, password });
const exchange = (fields: Record<string, string>) =>
  post('/zuvmobile/services/oauth2/token', new URLSearchParams({ client_id: STANDIN_CONSUMER_KEY, ...fields }));
/**
 * A sign-in that was refused has no location header, so new URL throws here. A broken login thus
 * shows up at this step and not later as a puzzling token error.
 */
const codeOf = (response: Response) => new URL(response.headers.get('location')!).searchParams.get('code')!;
/**
 * The redirect_uri has to equal the one in the authorize request, as OAuth demands. This object
 * therefore fits codes from authorizePath with its default address, not codes obtained for
 * DEVICE_CALLBACK.
 */
const codeGrant = (code: string) => ({
  grant_type: 'authorization_code',
  code,
  redirect_uri: `${standin.url}/`,
  code_verifier: verifier,
});

/**
 * Posts the credentials directly to the authorize address without loading the login page first,
 * then exchanges the code. The status of the exchange is not checked, so a refusal would surface
 * as undefined tokens in the calling test. No cookie is kept, so every call signs in anew.
 */
async function login(username?: string): Promise<{ access_token: string; refresh_token: string }> {
  return (await exchange(codeGrant(codeOf(await post(authorizePath(), credentials(username)))))).json();
}

/**
 * The answer is encoded twice: json() yields a string that itself holds JSON, hence the second
 * parse. QuoteList further down answers in the same way.
 */
const generalData = async (token: string) =>
  JSON.parse(await (await get('/services/apexrest/Mobile/GeneralData', token)).json());

describe('login', () => {
  it('leads from the login page to tokens, once for each code', async () => {
    expect(await (await get(authorizePath())).text()).toContain('Log In');
    const answer = await post(authorizePath(), credentials());
    expect(answer.headers.get('location')).toContain(`${standin.url}/?code=`);
    expect(new URL(answer.headers.get('location')!).searchParams.get('state')).toBe('a state');

    const code = codeOf(answer);
    expect(await (await exchange(codeGrant(code))).json()).toMatchObject({
      token_type: 'Bearer',
      instance_url: standin.url,
    });
    // The same code with the same verifier worked a moment ago, so having been used is the only
    // thing that can make it fail now.
    expect((await exchange(codeGrant(code))).status).toBe(400);
  });

  it('knows the browser again until it logs out or is asked to log in', async () => {
    // Only the name=value pair before the first semicolon belongs in a Cookie header; the
    // attributes after it are meant for the browser. Node's fetch keeps no cookies, so visit has
    // to send the pair by hand.
    const cookie = (await post(authorizePath(), credentials())).headers.get('set-cookie')!.split(';')[0];
    const visit = (path: string) => fetch(standin.url + path, { headers: { cookie }, redirect: 'manual' });
    // A GET with nothing but the cookie must lead straight to a code. It asks for the other
    // registered address, which shows that being remembered is not tied to the address of the
    // first sign-in.
    expect((await visit(authorizePath({ redirect_uri: DEVICE_CALLBACK }))).headers.get('location')).toContain(
      `${DEVICE_CALLBACK}?code=`,
    );
    // A status of 200 stands for the login page, since a recognised browser would get a redirect.
    // The cookie is still good afterwards, as the logo request below shows.
    expect((await visit(authorizePath({ prompt: 'login' }))).status).toBe(200);
    // The token is needed only to learn the attachment's id. The file itself is requested with the
    // cookie alone, which makes its content type a second probe of whether the browser session is
    // alive.
    const { logoAttachmentId } = await generalData((await login()).access_token);
    const typeOfLogo = async () =>
      (await visit(`/servlet/servlet.FileDownload?file=${logoAttachmentId}`)).headers.get('content-type');
    expect(await typeOfLogo()).toBe('image/png');

    // A target beginning with two slashes is an address on another host, not a path. Logout
    // answers it with a page instead of a redirect, whereas a single slash leads back to the
    // server's own root.
    const logout = (target: string) => visit(`/zuvmobile/secur/logout.jsp?retUrl=${encodeURIComponent(target)}`);
    expect((await logout('//elsewhere.example/')).status).toBe(200);
    expect((await logout('/')).headers.get('location')).toBe(`${standin.url}/`);
    expect((await visit(authorizePath())).status).toBe(200);
    expect(await typeOfLogo()).toContain('text/html'); // the login page
  });

  // The first entry of each row fills the %s in the title, and the second replaces one parameter.
  // Credentials are correct in both rows. The answer must be a 400 and not a redirect carrying an
  // error, because the address to redirect to cannot be relied on when the application or the
  // address is unknown.
  it.each([
    ['an unknown application', { client_id: 'x' }],
    ['an address that is not registered', { redirect_uri: 'https://elsewhere.example/' }],
  ])('redirects nowhere for %s', async (_, changes) => {
    expect((await post(authorizePath(changes), credentials())).status).toBe(400);
  });

  it('refuses a plain challenge, a wrong password and a wrong verifier', async () => {
    // Here application and address are both valid, so the error may travel back in the redirect,
    // unlike in the two cases above.
    const plain = await get(authorizePath({ code_challenge_method: 'plain' }));
    expect(plain.headers.get('location')).toContain('error=invalid_request');
    expect(await (await post(authorizePath(), credentials(DEMO_USER, 'no'))).text()).toContain(
      'check your username and password',
    );
    // The code is fresh and every other field is right, so the 400 can only come from the
    // verifier, whose hash no longer equals the challenge.
    const code = codeOf(await post(authorizePath(), credentials()));
    expect((await exchange({ ...codeGrant(code), code_verifier: 'another' })).status).toBe(400);
  });

  it('renews an expired token until the refresh token is revoked', async () => {
    const { access_token, refresh_token } = await login();
    const path = '/services/apexrest/Mobile/GeneralData';
    expect((await get(path, access_token)).status).toBe(200);
    // Only access tokens may stop working here: the renewal below still relies on the refresh
    // token from the same login.
    await post('/standin/expire-tokens');
    const refused = await get(path, access_token);
    // Status and body are compared together, so a failure shows both. The body is an array with
    // one error object, a shape that many of the other refusals in this suite share.
    expect([refused.status, await refused.json()]).toEqual([
      401,
      [{ errorCode: 'INVALID_SESSION_ID', message: 'Session expired or invalid' }],
    ]);

    const renewal = { grant_type: 'refresh_token', refresh_token };
    const renewed = await (await exchange(renewal)).json();
    // Renewal hands back the same refresh token and does not issue a new one. That is why revoking
    // the original string below also ends the access token that came from the renewal.
    expect(renewed.refresh_token).toBe(refresh_token);
    expect((await get(path, renewed.access_token)).status).toBe(200);
    await post('/zuvmobile/services/oauth2/revoke', new URLSearchParams({ token: refresh_token }));
    expect((await get(path, renewed.access_token)).status).toBe(401);
    expect((await exchange(renewal)).status).toBe(400);
  });
});

describe('services', () => {
  it('keeps the chosen tabs and refuses a tab that does not exist', async () => {
    const { access_token } = await login();
    // Only the third tab varies between the two calls. The first one must be refused because of
    // that name, since the same first and second tabs are accepted right after.
    const save = (tab3: string) =>
      post('/services/apexrest/Mobile/SaveCustomTabs', { tab1: 'Orders', tab2: 'Jobs', tab3 }, access_token);
    expect((await save('Games')).status).toBe(400);
    expect(await (await save('My Lists')).json()).toBe('success');
    expect((await generalData(access_token)).user.Contact).toMatchObject({
      Mobile_Tab_1__c: 'Orders',
      Mobile_Tab_3__c: 'My Lists',
    });
  });

  it("keeps notification switches of every group, and only the user's own", async () => {
    const { access_token } = await login();
    const { user } = await generalData(access_token);
    // The switches are split on purpose: some sit at the top of the body, others inside
    // requestData. The expectations below take values from both places, so a server that read just
    // one of them would fail.
    const save = (contactId: string) => {
      const requestData = {
        webOrderShippedPush: true,
        jobStatusUpdateTuesday: true,
        jobStatusUpdateFrequency: 'Weekly',
        version: '4',
      };
      return post(
        '/services/apexrest/Mobile/SaveNotifications',
        { contactId, orderEmail: false, quoteConfirmSms: true, requestData },
        access_token,
      );
    };
    // The user's own record id is not accepted in place of the contact's id. The two are easily
    // mixed up, because Contact is nested in the user object.
    expect((await save(user.Id)).status).toBe(400);
    expect((await save(user.Contact.Id)).status).toBe(200);
    // Receive_Order_Ship_Email__c has no counterpart in the request. It must still be true, so
    // saving may not clear the switches that a request leaves out.
    expect((await generalData(access_token)).user.Contact).toMatchObject({
      Email_Order__c: false,
      Receive_Quote_Confirmation_Sms__c: true,
      Receive_Web_Order_Ship_Push__c: true,
      Job_Update_Email_Tues__c: true,
      Job_Update_Email_Frequency__c: 'Weekly',
      Receive_Order_Ship_Email__c: true,
    });
  });

  it("releases no more of a job than is left, on no day that has passed, and only the own company's", async () => {
    const { access_token } = await login();
    // Returns the body whatever the status, so a refusal can be compared like a success. The token
    // defaults to the first user's and is replaced only for the other company's user.
    const ask = async (path: string, body: object, token = access_token) =>
      (await post(`/services/apexrest/Mobile/${path}`, body, token)).json();
    const { website } = await generalData(access_token);
    const sort = { sortBy: 'Job_Name__c', sortDir: 'ASC', pageNumber: 1 };
    const { jobs } = await ask('Jobs', { ...sort, jobNumberFilter: 'jm-20771' });
    const jobId = jobs[0].Id;
    const lines = async () => (await ask('ReleaseMaterials', { jobId })).releaseLineWrappers;
    // The lines are read once, before any release, and the same first line is sent each time with
    // a new quantity. After the first success its figures are out of date, so the refusal of 51
    // has to come from the server's own count.
    const [first, ...rest] = await lines();
    // The line wrappers are sent as a JSON string within the JSON body, and all lines go along
    // even though only the first one changes. The year 2099 keeps the date in the future.
    const release = (qtyReleased: number, year = 2099) =>
      ask('ReleaseMaterialsSubmit', {
        jobId,
        shipDate: `05/03/${year}`,
        websiteId: website.Id,
        releaseLineWrappers: JSON.stringify([{ ...first, qtyReleased }, ...rest]),
      });
    // The numbers fix the amount to the unit. Once 150 are released, 51 is too much and 50 is
    // accepted, so 200 were left at the start. With 500 released at the end, 300 had been released
    // before: 300 + 150 + 50. The release of 10 would fit what is left, so only its date can be
    // the reason for its refusal.
    expect(await release(150)).toBe('success');
    expect(await release(51)).toContain('not as much left');
    expect(await release(10, 2020)).toContain('has passed');
    expect(await release(50)).toBe('success');
    expect((await lines())[0].line.Qty_Released__c).toBe(500);

    const other = await login('approver@tarnwick.example');
    expect(await ask('ReleaseMaterials', { jobId }, other.access_token)).toMatchObject([
      { errorCode: 'INVALID_INPUT' },
    ]);
  });

  it('takes a document once, of the announced size, after its fields', async () => {
    const { access_token } = await login();
    const ask = async (path: string, body: object) =>
      (await post(`/services/apexrest/Mobile/${path}`, body, access_token)).json();
    const sort = { sortBy: 'name', sortDir: 'ASC', pageNumber: 1 };
    const { jobs } = await ask('Jobs', { ...sort, sortBy: 'Job_Name__c', jobNumberFilter: 'JM-20839' });
    const jobId = jobs[0].Id;
    // An offer announces the size in advance and yields an address plus the form fields to send
    // along. The default of 1 byte serves the two uploads that are meant to be refused.
    const offer = (fileSize = 1) =>
      ask('JobDocumentCreate', {
        jobId,
        documentType: 'Photo',
        nm: 'Panel',
        fileSize,
        attachmentName: 'panel 1.jpg',
      });
    // FormData keeps the order in which parts are appended, and that order is what the test
    // varies. A file name may be given only with a Blob, hence the two branches. No token is sent:
    // the upload stands on the offer's fields alone.
    const send = async (formUrl: string, parts: [string, string | Blob][]) => {
      const form = new FormData();
      for (const [name, value] of parts)
        if (typeof value === 'string') form.append(name, value);
        else form.append(name, value, 'panel 1.jpg');
      return (await fetch(formUrl, { method: 'POST', body: form })).status;
    };
    const file = (size: number): [string, Blob] => ['file', new Blob([new Uint8Array(size)], { type: 'image/jpeg' })];
    const fields = ({ parameters }: { parameters: object }) => Object.entries(parameters) as [string, string][];

    // Each upload has its own offer, so one refusal cannot cause the next. The early file has the
    // announced size and merely comes before the fields; the small offer gets its fields first but
    // 2 bytes instead of 1.
    const [early, small, good] = [await offer(), await offer(), await offer(3)];
    expect(await send(early.formUrl, [file(1), ...fields(early)])).toBe(400);
    expect(await send(small.formUrl, [...fields(small), file(2)])).toBe(400);
    expect(await send(good.formUrl, [...fields(good), file(3)])).toBe(201);
    // A used offer gives 403, although the size is wrong as well, and a wrong size on an unused
    // offer gives 400.
    expect(await send(good.formUrl, [...fields(good), file(1)])).toBe(403);
    const { jobDocuments } = await ask('JobDocuments', { ...sort, jobId });
    // The count of one also shows that neither the refused uploads nor the repeated one left a
    // document behind. The 3 bytes read back below belong to the accepted file.
    expect(jobDocuments).toHaveLength(1);
    expect((await (await fetch(jobDocuments[0].fileUrl)).arrayBuffer()).byteLength).toBe(3);
  });

  // Shared by the discussion tests below. Sorting by the last change in descending order puts the
  // most recently touched discussion at index 0.
  const firstPage = { pageNumber: 1, pageSize: 25, sortBy: 'LastModifiedDate', sortDir: 'DESC' };

  it("keeps one customer's discussions from another, the last changed first", async () => {
    const { access_token } = await login();
    const ask = async (path: string, body: object, token = access_token) =>
      (await post(`/services/apexrest/Mobile/${path}`, body, token)).json();
    const { discussions } = await ask('DiscussionList', firstPage);
    // Index 24 is the last entry of a page of 25. Its move to index 0 after the comment proves the
    // reordering, which a comment on the first entry could not. The seed must therefore hold at
    // least 25 discussions for this user.
    const discussionId = discussions[24].Id;
    const other = (await login('approver@tarnwick.example')).access_token;
    const refusal = [{ errorCode: 'INSUFFICIENT_ACCESS' }];
    expect(await ask('Discussion/Post/Add', { discussionId, comment: 'Hello' }, other)).toMatchObject(refusal);
    expect(await ask('Discussion/Post/Add', { discussionId, comment: 'Hello' })).toBe('success');
    expect((await ask('DiscussionList', firstPage)).discussions[0].Id).toBe(discussionId);
  });

  it('takes one order for each quote of a repair, for its own account and a coming day', async () => {
    const { access_token } = await login();
    // On a refusal this returns the message of the first error instead of the body, so the
    // expectations below can simply look for words in it.
    const ask = async (path: string, body: object) => {
      const reply = await post(`/services/apexrest/Mobile/${path}`, body, access_token);
      return reply.ok ? reply.json() : (await reply.json())[0].message;
    };
    const paging = { pageNumber: 1, pageSize: 25, sortBy: 'Quote_Date__c', sortDir: 'DESC' };
    // The two newest quotes must belong to different accounts. Otherwise the order with the other
    // quote's account would be valid and would use up the quote.
    const [quote, other] = await ask('RepairProcessedList', paging);
    const { salesQuoteData } = await ask('ProcessedRepairDetail', { salesQuoteId: quote.Id });
    const { website } = await generalData(access_token);
    const { shippingMatrixEntryWrappers } = await ask('RepairAddress', { websiteId: website.Id, version: 2 });
    const order = {
      websiteId: website.Id,
      accountId: quote.PC_Customer_Account__c,
      shipAddressLine1: '1 Main',
      shipAddressCity: 'Pellam',
      shipAddressState: 'OH',
      shipAddressZip: '43074',
      shippingMatrixEntryId: shippingMatrixEntryWrappers[0].entry.Id,
      orderRequiredByDate: '12/31/2099',
      poNumber: '',
      jobName: '',
      emailAddress: 'a@b.example',
      shippingInstructions: '',
      selectedSalesQuoteLineId: salesQuoteData.lines[0].line.Id,
      allowSms: true,
      showPrices: true,
      contactName: 'Ines',
      version: 2,
    };
    // The refused attempts come first on purpose. None of them may mark the quote as ordered, or
    // the plain submit would not succeed; only after that success does the same order have to be
    // turned down.
    const submit = (changes = {}) => ask('RepairSubmitOrder', { ...order, ...changes });
    expect(await submit({ orderRequiredByDate: '01/31/2020' })).toContain('in the past');
    expect(await submit({ accountId: other.PC_Customer_Account__c })).toContain('not an option');
    expect(await submit({ accountId: website.Id })).toContain('PC_Customer_Account__c');
    expect(await submit()).toMatchObject({ emailsToDisplay: 'a@b.example' });
    expect(await submit()).toContain('already been ordered');
  });

  it('gives each user the accounts and rights of its own', async () => {
    const accounts = async (username: string) => {
      const { access_token } = await login(username);
      const reply = await post('/services/apexrest/Mobile/PermissibleAccounts', { filterInactive: true }, access_token);
      // PermissibleAccounts may answer null instead of an empty list, which counts as 0 here. The
      // right is compared exactly: a user without it gets null, not false.
      return [((await reply.json()) ?? []).length, (await generalData(access_token)).permissions.showPrices];
    };
    expect(await accounts(DEMO_USER)).toEqual([6, true]);
    expect(await accounts('limited@tarnwick.example')).toEqual([2, null]);
    expect(await accounts('noaccount@tarnwick.example')).toEqual([0, true]);
  });

  it('hands a long result over in pages', async () => {
    const { access_token } = await login();
    const first = await (await get('/services/data/v54.0/query?q=SELECT+Id+FROM+Product', access_token)).json();
    // The nextRecordsUrl is a path on the same server, so it can be passed to get like any other.
    // It needs the token again.
    const second = await (await get(first.nextRecordsUrl, access_token)).json();
    expect([first.done, second.done]).toEqual([false, true]);
    const ids = [...first.records, ...second.records].map((record: { Id: string }) => record.Id);
    // A record that appeared on both pages would shrink the set, and one that was skipped would be
    // missing from it. Equality with totalSize excludes both.
    expect(new Set(ids).size).toBe(first.totalSize);
  });

  it('changes and deletes single records', async () => {
    const { access_token } = await login();
    const query = 'SELECT Id, Notes__c FROM Cart_Line__c ORDER BY Sort_Order__c LIMIT 1';
    // Always reads whichever line now comes first, so after the deletion it must return a
    // different one. The cart data needs at least two lines, as records[0] would otherwise be
    // undefined.
    const line = async () =>
      (await (await get(`/services/data/v54.0/query?q=${encodeURIComponent(query)}`, access_token)).json()).records[0];
    const { Id } = await line();
    const send = (method: string, body?: object) =>
      fetch(`${standin.url}/services/data/v54.0/sobjects/Cart_Line__c/${Id}`, {
        method,
        headers: { ...bearer(access_token), ...(body && { 'content-type': 'application/json' }) },
        body: body && JSON.stringify(body),
      });
    // The field name lacks an s. An unknown field must be refused, not silently dropped, so that a
    // misspelt name in a client comes to light.
    expect((await send('PATCH', { Note__c: 'Gate B' })).status).toBe(400);
    expect((await send('PATCH', { Notes__c: 'Gate B' })).status).toBe(204);
    expect((await line()).Notes__c).toBe('Gate B');
    expect((await send('DELETE')).status).toBe(204);
    expect((await line()).Id).not.toBe(Id);
    expect((await send('DELETE')).status).toBe(404);
  });

  it('refuses fields that an administrator is not told to give access to', async () => {
    const { access_token } = await login();
    const query = (soql: string) => get(`/services/data/v54.0/query?q=${encodeURIComponent(soql)}`, access_token);
    // The fields form two pairs, each with an allowed and a refused one: the first pair on the
    // queried object, the second reached through a relation. Access is thus checked on the related
    // object as well.
    const fields = ['Status__c', 'Catalog_Name__c', 'Account__r.Status__c', 'Account__r.Customer__c'];
    const answers = await Promise.all(fields.map((field) => query(`SELECT ${field} FROM Cart__c`)));
    expect(answers.map(({ status }) => status)).toEqual([200, 400, 200, 400]);
    // Filtering is refused too, even though only the Id is selected. Whether a row matches would
    // otherwise reveal the value of the hidden field.
    expect((await query("SELECT Id FROM Cart__c WHERE Catalog_Name__c = 'Truck'")).status).toBe(400);
  });

  it('shows lists to those who may see them, and counts every change', async () => {
    // Promise.all returns its results in the order of the names, not of completion, so each
    // variable gets the intended user.
    const [dana, marcus, stranger] = await Promise.all(
      [DEMO_USER, 'standard@tarnwick.example', 'limited@tarnwick.example'].map((name) => login(name)),
    );
    const { website } = await generalData(dana.access_token);
    const ask = async (who: typeof dana, path: string, body: object) =>
      (await post(`/services/apexrest/Mobile/${path}`, body, who.access_token)).json();
    const lists = async (who: typeof dana): Promise<Record<string, string | number>[]> => ask(who, 'MyListTree', {});
    const named = async (who: typeof dana, name: string) =>
      (await lists(who)).find((list) => list['Catalog_Name__c'] === name);
    const stock = (await named(marcus, 'Truck Stock'))!;
    // The starting count for the sums below: 249 lines, 250 after one successful addition, and 249
    // again after one removal. If a refused attempt had added or removed a line, the last figure
    // would differ.
    expect(stock['Total_Cart_Lines__c']).toBe(249);
    expect(await named(marcus, 'Mill Race Lofts')).toBeUndefined();
    // A user without lists gets null, not an empty array. For that reason named cannot be used for
    // this user: it calls find on the answer.
    expect(await lists(stranger)).toBeNull();

    const [{ Id: productId }] = (
      await (await get('/services/data/v54.0/query?q=SELECT+Id+FROM+Product+LIMIT+1', dana.access_token)).json()
    ).records;
    const add = (who: typeof dana) => ask(who, 'AddToMyList', { productId, quantityOrdered: 5, cart: stock['Id'] });
    expect(await add(stranger)).toMatchObject([{ errorCode: 'INVALID_INPUT' }]);
    expect(await add(marcus)).toBe('success');
    // The same product is already on the list from the call before, so a second addition may not
    // report success, even for a user who is allowed to change the list.
    expect(await add(dana)).not.toBe('success');

    const find = `SELECT Id FROM Cart_Line__c WHERE Cart__c = '${stock['Id']}' LIMIT 1`;
    const found = await get(`/services/data/v54.0/query?q=${encodeURIComponent(find)}`, dana.access_token);
    const line = `${standin.url}/services/data/v54.0/sobjects/Cart_Line__c/${(await found.json()).records[0].Id}`;
    const remove = async (who: typeof dana) =>
      (await fetch(line, { method: 'DELETE', headers: bearer(who.access_token) })).status;
    // The entries of the array are awaited one after the other. The stranger has to try first:
    // once the line is gone, a refusal would say nothing about rights.
    expect([await remove(stranger), await remove(marcus)]).toEqual([400, 204]);
    expect((await named(dana, 'Truck Stock'))!['Total_Cart_Lines__c']).toBe(249);

    const hide = { listId: stock['Id'], visibility: 'Only Me', selectedUserIds: [] };
    // Being allowed to add and remove lines does not include changing who sees the list. The same
    // request from the other user takes effect, as the next lines show, and after it the list has
    // vanished for the user who was refused.
    expect(await ask(marcus, 'MyListVisibility', hide)).toMatchObject([{ errorCode: 'INSUFFICIENT_ACCESS' }]);
    await ask(dana, 'MyListVisibility', hide);
    expect(await named(marcus, 'Truck Stock')).toBeUndefined();
    expect(await ask(dana, 'DeleteMyList', { myListId: stock['Id'], websiteId: website.Id })).toBe('success');
  });

  it('takes a new password that is strong, and keeps it to itself', async () => {
    const { access_token } = await login();
    const change = async (newPassword: string) =>
      (await post('/services/apexrest/Mobile/ChangePasswordEmail', { newPassword }, access_token)).json();
    // A refusal returns a list of problems, and both attempts must name two. The current password
    // is among the refused ones. A success would be the string 'success', whose length is 7, so it
    // cannot pass for a list of two.
    expect([await change('short'), await change(PASSWORD)].map((problems) => problems.length)).toEqual([2, 2]);
    expect(await change('Pull-12-boxes')).toBe('success');
    expect(await (await get('/standin/log')).text()).not.toContain('Pull-12');
    // Returns 200 when the login page is shown again and 302 when the sign-in leads to a code. The
    // old password must stop working as soon as the new one is set.
    const signIn = async (password: string) => (await post(authorizePath(), credentials(DEMO_USER, password))).status;
    expect([await signIn(PASSWORD), await signIn('Pull-12-boxes')]).toEqual([200, 302]);
  });

  it("puts another account's quote into the cart in place of all other quotes", async () => {
    const { access_token } = await login();
    const { activeCart, activeAccount, website } = await generalData(access_token);
    const ask = async (path: string, body: object) =>
      (await post(`/services/apexrest/Mobile/${path}`, body, access_token)).json();
    // The apostrophe and the lower case are deliberate: the filter text has to survive being used
    // in a search, and the match may not depend on case.
    const filter = { pageNumber: 1, pageSize: 25, sortBy: 'Quote_Date__c', sortDir: 'DESC', poNumberFilter: "o'neil" };
    const [quote] = JSON.parse(await ask('QuoteList', filter));
    // Guards the point of the test. If the quote belonged to the active account, the comparison of
    // accounts below would hold without any change. The cart keeps its Id and only moves to the
    // quote's account.
    expect(quote.PC_Customer_Account__c).not.toBe(activeAccount.Id);
    const cart = await ask('QuoteAddAllItemsToCart', { quoteId: quote.Id, websiteId: website.Id });
    expect([cart.Id, cart.Account__c]).toEqual([activeCart.Id, quote.PC_Customer_Account__c]);
    const quoted = `Cart__c = '${cart.Id}' AND Sales_Quote__c != null`;
    const query = encodeURIComponent(`SELECT Sales_Quote__c FROM Cart_Line__c WHERE ${quoted}`);
    const { records } = await (await get(`/services/data/v54.0/query?q=${query}`, access_token)).json();
    const quotes = records.map((line: { Sales_Quote__c: string }) => line.Sales_Quote__c);
    // Compares the complete list: as many entries as the quote has lines, all with its id. A line
    // left from another quote or a missing line would both break the equality.
    expect(quotes).toEqual(Array(quote.Line_Count__c).fill(quote.Id));
  });

  it('makes a quote request of the cart and of what is typed, and submits it once', async () => {
    const { access_token } = await login();
    const { activeCart, activeAccount, activeProfitCenter, website } = await generalData(access_token);
    const ask = async (path: string, body: object) =>
      (await post(`/services/apexrest/Mobile/${path}`, body, access_token)).json();
    const location = activeProfitCenter.PC_Location_Number__c;
    const flags = { isCpnEnabled: true, showColumn3Prices: true, showPrices: true };
    // This is the account's number, not its record Id, although the key in the requests is called
    // accountId.
    const accountId = activeAccount.PC_Account_Number__c;
    const context = {
      websiteId: website.Id,
      profitCenterId: activeProfitCenter.Id,
      locationId: location,
      accountId,
      ...flags,
    };
    const { quoteRequestId, items } = await ask('StartQuoteRequest', { cartId: activeCart.Id, ...context });
    expect(items).toHaveLength(activeCart.Total_Cart_Lines__c);

    // Sends the rows as a JSON string inside the JSON body. The answer judges every row, and rows
    // are stored only when the call succeeds.
    const add = (...rows: object[]) =>
      ask('QuoteRequestAddLines', {
        quoteId: quoteRequestId,
        lineStr: JSON.stringify(rows),
        cartId: activeCart.Id,
        siteId: website.Id,
        location,
        accountId,
        ...flags,
      });
    const { lines } = await add(
      { catalogNumber: 'FEC-0075-SS', quantity: 100 },
      { catalogNumber: 'EMT-0', quantity: 100 },
      { catalogNumber: 'LEFT-HANDED PLIERS', quantity: 2 },
      { catalogNumber: 'OB2030', quantity: 0 },
      { catalogNumber: ' ', quantity: 1 },
    );
    // Turns three marks per row into digits, so '101' means custom, no quantity error, not found.
    // A missing mark would become NaN and fail the comparison. The quantity of 0 gives '010', and
    // the blank number is not found without counting as custom. The second row bears no mark, yet
    // it offers alternatives that are used next.
    expect(
      lines.map((row: Record<string, unknown>) =>
        ['isCustom', 'isQuantityError', 'notFoundWarning'].map((mark) => Number(row[mark])).join(''),
      ),
    ).toEqual(['000', '000', '101', '010', '001']);
    const [known, similar, custom] = lines;
    const productId = similar.alternativeProductsMobile[0].id;
    // The rows are sent back as the server returned them, with an alternative chosen for the
    // second one. The two faulty rows are left out, because this call has to succeed.
    expect(await add(known, { ...similar, productId }, custom)).toMatchObject({ success: true });

    const submit = (answers: object = {}) =>
      ask('SubmitQuoteRequest', {
        quoteRequestId,
        name: 'Dana',
        email: 'dana@site.example',
        phone: '1',
        fax: '',
        additionalEmails: '',
        jobName: '',
        orderRequiredByDate: '12/31/2030',
        quoteExpectedDate: '12/30/2030',
        notes: '',
        ...context,
        fromCart: true,
        ...answers,
      });
    // Only the part before the colon is compared, which names the field at fault. In
    // additionalEmails the first address is fine and 'ann' alone spoils the field. A refused
    // submission leaves the request open, so the next one can succeed.
    const refused = await submit({ email: 'dana', additionalEmails: 'joe@site.example; ann' });
    expect(refused.errorMessages.map((text: string) => text.split(':')[0])).toEqual(['email', 'additionalEmails']);
    const { quoteRequestNumber } = await submit();
    expect(await submit()).toMatchObject({ success: false });
    const detail = await ask('QuoteRequestDetails', { quoteRequestId });
    expect(detail.quoteRequest.Generated_Reference_ID__c).toBe(quoteRequestNumber);
    // The three added lines come on top of what the cart supplied. The first call with five rows
    // therefore stored nothing, or the number would be higher.
    expect(detail.quoteRequestItems).toHaveLength(items.length + 3);

    // Submitting starts a fresh cart with a different Id. Its total is 0 although the query below
    // finds two lines in it, so the total leaves those lines out.
    const next = (await generalData(access_token)).activeCart;
    expect([next.Id === activeCart.Id, next.Total_Cart_Items__c]).toEqual([false, 0]);
    const query = encodeURIComponent(`SELECT Is_Saved_For_Later__c FROM Cart_Line__c WHERE Cart__c = '${next.Id}'`);
    expect((await (await get(`/services/data/v54.0/query?q=${query}`, access_token)).json()).totalSize).toBe(2);
  });

  it("changes to an account of the user's own, and leaves quoted lines behind", async () => {
    const { access_token } = await login();
    const { activeCart, activeAccount, website } = await generalData(access_token);
    const accounts = async (token: string) =>
      (await post('/services/apexrest/Mobile/PermissibleAccounts', { filterInactive: true }, token)).json();
    const change = (newAccountId: string) => {
      const body = { newAccountId, activeCartId: activeCart.Id, websiteId: website.Id };
      return post('/services/apexrest/Mobile/ChangeAccount', body, access_token);
    };
    const [stranger] = await accounts((await login('limited@tarnwick.example')).access_token);
    expect((await change(stranger.Id)).status).toBe(400);
    const [, other] = await accounts(access_token);
    // Choosing the account that is already active must succeed and leave the item total as it was.
    // This runs before the real change, while the quoted lines are still in the cart.
    expect((await change(activeAccount.Id)).status).toBe(200);
    expect((await generalData(access_token)).activeCart.Total_Cart_Items__c).toBe(activeCart.Total_Cart_Items__c);
    expect((await change(other.Id)).status).toBe(200);
    const after = await generalData(access_token);
    expect([after.activeAccount.Id, after.activeCart.Id]).toEqual([other.Id, activeCart.Id]);
    const query = encodeURIComponent(`SELECT Sales_Quote__c FROM Cart_Line__c WHERE Cart__c = '${activeCart.Id}'`);
    const { records } = await (await get(`/services/data/v54.0/query?q=${query}`, access_token)).json();
    // Without this check an emptied cart would pass the next line as well. Ordinary lines have to
    // survive the change of account; only those with a quote may go.
    expect(records.length).toBeGreaterThan(0);
    expect(records.filter((line: { Sales_Quote__c?: string }) => line.Sales_Quote__c)).toEqual([]);
  });

  it('has one default address of each kind, and gives strangers none', async () => {
    const { access_token } = await login();
    const { website } = await generalData(access_token);
    const ask = (path: string, body: object, token = access_token) =>
      post(`/services/apexrest/Mobile/${path}`, { websiteId: website.Id, ...body }, token);
    const address = { nickname: 'Depot', address1: '7 Kiln Rd', city: 'Pellam', state: 'ON', zip: 'K1A 0B1' };
    const uses = { billing: false, defaultBilling: false, shipping: true, defaultShipping: true };
    // No country is sent. The CA expected below must be derived from the rest of the address, in
    // which the state is ON and the code is K1A 0B1.
    const { Id, Country__c } = await (await ask('AddEditSavedAddress', { ...address, ...uses })).json();
    expect(Country__c).toBe('CA');
    const saved = await (await ask('SavedAddresses', {})).json();
    const defaults = saved.filter((each: Record<string, unknown>) => each['Default_Shipping__c']);
    // Of the four addresses, the new one included, exactly one is the default for shipping. Saving
    // it must have taken the mark away from any earlier default.
    expect([saved.length, defaults.map((each: { Id: string }) => each.Id)]).toEqual([4, [Id]]);
    const { access_token: other } = await login('standard@tarnwick.example');
    const remove = (token?: string) => ask('DeleteSavedAddress', { deleteSavedAddressId: Id }, token);
    // The order counts: the stranger tries while the address still exists, then its owner deletes
    // it, and the third call finds nothing left to delete.
    expect([(await remove(other)).status, (await remove()).status, (await remove()).status]).toEqual([400, 200, 400]);
  });

  it('turns a cart into an order once, unless it has changed', async () => {
    const { access_token } = await login();
    const data = await generalData(access_token);
    // Returns plain text because some answers of OrderVerification are bare sentences and not
    // JSON. Callers parse the text where they expect an object.
    const ask = async (path: string, body: object) =>
      post(`/services/apexrest/Mobile/${path}`, body, access_token).then((reply) => reply.text());
    const cart = { cartId: data.activeCart.Id, websiteId: data.website.Id };
    const context = { ...cart, profitCenterId: data.activeProfitCenter.Id, locationId: '0417', accountId: '1' };
    await ask('PaymentMethod', { ...cart, paymentMethodId: 'Credit Card' });
    const { formUrl } = JSON.parse(await ask('PaymentForm', cart));
    const card = { 'billing-cc-number': '4111111111111111', 'billing-cc-exp': '1299', 'billing-cvv': '123' };
    // Uses fetch with its default of following redirects, unlike post. The token-id is part of the
    // address where the redirects end, which is why the response's url is read and not a header.
    // The second send below shows that a form address takes a card once.
    const send = () => fetch(formUrl, { method: 'POST', body: new URLSearchParams(card) });
    const tokenId = new URL((await send()).url).searchParams.get('token-id');
    expect((await send()).status).toBe(400);

    // Read after the payment steps, so that the LastModifiedDate is the cart's latest one. Orders
    // have to quote this date exactly.
    const { currentCart } = JSON.parse(await ask('RetrieveOrderVerification', context));
    const flags = { allowSms: true, isCpnEnabled: true, showPrices: true, showColumn3Prices: true };
    const order = { ...context, ...flags, tokenId, additionalOrderConfirmationRecipients: '', version: '2' };
    const submit = (cartLastModifiedDate: string) => ask('OrderVerification', { ...order, cartLastModifiedDate });
    expect(await submit('2020-01-01')).toBe('Cart LastModifiedDate mismatch');
    expect(JSON.parse(await submit(currentCart.LastModifiedDate))).toMatchObject({
      success: true,
      currentCart: { Total_Cart_Items__c: 0 },
    });
    // Repeats the request that has just succeeded. The date no longer fits once the order is
    // placed, so a request sent twice does not produce a second order.
    expect(await submit(currentCart.LastModifiedDate)).toBe('Cart LastModifiedDate mismatch');
    const query =
      'SELECT+Order_Total__c+FROM+Web_Order__c+WHERE+Is_Submitted__c=true+ORDER+BY+Order_Date__c+DESC+LIMIT+1';
    const orders = await (await get(`/services/data/v54.0/query?q=${query}`, access_token)).json();
    expect(orders.records).toMatchObject([{ Order_Total__c: currentCart.Total__c }]);
  });

  describe('users', () => {
    async function signedIn(username?: string) {
      const { access_token } = await login(username);
      // Gives the parsed body on success and the bare status number on a refusal, so a test can
      // compare either with a single expectation.
      const ask = async (path: string, body: object = {}) => {
        const reply = await post(`/services/apexrest/Mobile/${path}`, body, access_token);
        return reply.ok ? reply.json() : reply.status;
      };
      const data = await generalData(access_token);
      const websiteId = data.website.Id;
      const users = (): Promise<{ adjustedUserName: string; user: { Id: string } }[]> =>
        ask('UserManagementList', { websiteId, sortBy: 'Username_ASC' });
      // Throws when no such user is listed, which stops the test at the lookup instead of letting
      // it go on with an undefined id.
      const find = async (name: string) =>
        (await users()).find(({ adjustedUserName }) => adjustedUserName === `${name}@tarnwick.example`)!.user.Id;
      const save = (
        user: object,
        selectedRole: string,
        selectedAccounts: object[] = [],
        selectedCatalogs: object[] = [],
      ) => ask('SaveCustomerUser', { user, selectedRole, websiteId, selectedAccounts, selectedCatalogs });
      return { ask, data, find, save };
    }

    it('are managed by administrators of their own company alone', async () => {
      const admin = await signedIn();
      const owen = await admin.find('owen');
      const { user } = await admin.ask('GetUser', { userId: owen });
      // Each entry becomes a promise and both users run side by side, while the two requests of
      // one user stay in sequence. Reading is refused with 403 and saving with 400.
      const statuses = ['standard@tarnwick.example', 'approver@tarnwick.example'].map(async (name) => {
        const stranger = await signedIn(name);
        return [await stranger.ask('GetUser', { userId: owen }), await stranger.save(user, 'Administrator')];
      });
      expect(await Promise.all(statuses)).toEqual([
        [403, 403],
        [400, 400],
      ]);
      expect(await admin.save({ Id: owen, Contact: { Email: 'a@b.example' } }, 'Limited')).toBe(400);
    });

    it('get at their next login what was set for them', async () => {
      const admin = await signedIn();
      const Contact = {
        Email: 'Nia@tarnwick.example',
        FirstName: 'Nia',
        LastName: 'Brook',
        Active__c: true,
        ...{
          Place_Orders__c: true,
          Hide_Jobs__c: true,
          Hide_Invoice__c: true,
          Share_Catalog__c: false,
          Access_Accounts__c: false,
        },
        Approval_Amount__c: '1500',
      };
      // Picks an account that the search offers. The second search passes it as already selected
      // and must then leave it out.
      const [account] = await admin.ask('GetAccountsForSearch', { selectedAccounts: [] });
      const rest = await admin.ask('GetAccountsForSearch', { selectedAccounts: [account.identifier] });
      expect(rest.some(({ identifier }: { identifier: string }) => identifier === account.identifier)).toBe(false);
      const [list] = await admin.ask('GetListsForSearch', { selectedLists: [] });
      const chosen = [[{ Account__c: account.identifier }], [{ Catalog__c: list.identifier }]] as const;
      // The two chosen lists are a readonly tuple, which save does not accept as arguments; the
      // cast only satisfies the type checker. The email has a capital N, but the user name that
      // results is in lower case, as the refusal of the second save shows.
      expect(await admin.save({ Contact }, 'Limited', ...(chosen as never as [object[], object[]]))).toBe('success');
      expect(await admin.save({ Contact }, 'Limited')).toEqual([
        { username: 'The user name nia@tarnwick.example is already taken.' },
      ]);

      const nia = await signedIn('nia@tarnwick.example');
      // The settings come back in another form: Hide_Jobs__c set to true appears as showJobs null,
      // and the amount sent as the string '1500' returns as the number 1500. The active account is
      // the only one that was assigned.
      expect(nia.data).toMatchObject({
        activeAccount: { Id: account.identifier },
        permissions: {
          showJobs: null,
          showPrices: true,
          allowWebOrders: true,
          allowRequestQuote: null,
          showUsers: null,
        },
        user: { Contact: { Approval_Amount__c: 1500 } },
      });
      expect(await nia.ask('OrderStatusList')).toBe(403);
      expect(await nia.ask('PermissibleAccounts', { filterInactive: false })).toHaveLength(1);
      expect(await nia.ask('MyListTree')).toMatchObject([{ Id: list.identifier }]);

      const { user } = await admin.ask('GetUser', { userId: await admin.find('nia') });
      // The user read from the server is sent back with one change, so this edits the existing
      // user instead of creating another. The sign-in then shows the message that a wrong password
      // gets, without saying that the user is inactive.
      await admin.save({ ...user, Contact: { ...user.Contact, Active__c: false } }, 'Standard');
      expect(await (await post(authorizePath(), credentials('nia@tarnwick.example'))).text()).toContain(
        'check your username',
      );
    });
  });

  it('follows a job once, and ends only what the user follows', async () => {
    const { access_token } = await login();
    const { user } = await generalData(access_token);
    const query = async (soql: string) =>
      (await (await get(`/services/data/v54.0/query?q=${encodeURIComponent(soql)}`, access_token)).json()).records;
    // The two lists hold different kinds of ids: following takes ids of jobs, unfollowing takes
    // ids of the Contact_Job__c records that link the contact to a job.
    const follow = async (jobIdsForFollow: string[], contactJobIdsForUnfollow: string[]) =>
      (
        await post(
          '/services/apexrest/Mobile/UpdateFollowedJobs',
          { contactId: user.Contact.Id, jobIdsForFollow, contactJobIdsForUnfollow },
          access_token,
        )
      ).status;
    const follows = () => query(`SELECT Id, Job__c FROM Contact_Job__c WHERE Contact__c = '${user.Contact.Id}'`);
    const [{ Id, Job__c }] = await follows();
    expect(await follow([Job__c], [])).toBe(400);
    // Runs strictly in order. The first unfollow removes the link, the second finds nothing to
    // end, and the job can then be followed again. The final list must hold exactly one row, so
    // the user starts with a single followed job.
    expect([await follow([], [Id]), await follow([], [Id]), await follow([Job__c], [])]).toEqual([200, 400, 200]);
    expect(await follows()).toMatchObject([{ Job__c }]);
  });

  describe('orders', () => {
    async function signedIn(username?: string) {
      const { access_token } = await login(username);
      const { activeCart, activeAccount } = await generalData(access_token);
      const ask = async (path: string, body: object) => {
        const reply = await post(`/services/apexrest/Mobile/${path}`, body, access_token);
        return reply.ok ? reply.json() : reply.status;
      };
      const query = async (soql: string) =>
        (await get(`/services/data/v54.0/query?q=${encodeURIComponent(soql)}`, access_token)).json();
      // The server does not return orders here but two query texts, one for web orders and one for
      // sales orders, which are then run through the query service. The filter is spread last and
      // can override the defaults.
      const list = async (filter: object) => {
        const everything = { sourceFilter: '', customerId: activeAccount.Customer__c };
        const { webOrderQuery, salesOrderQuery } = await ask('OrderListQuery', { ...everything, ...filter });
        return { web: await query(webOrderQuery), sales: await query(salesOrderQuery) };
      };
      return { ask, list, cartId: activeCart.Id };
    }

    it('are found by what was typed, sign for sign', async () => {
      const { list } = await signedIn();
      // Counts by totalSize and not by the records received, because a long result arrives in
      // pages. The first number is for web orders, the second for sales orders.
      const count = async (filter: object) => {
        const { web, sales } = await list(filter);
        return [web.totalSize, sales.totalSize];
      };
      expect((await list({})).sales.done).toBe(false);
      // The apostrophe and the percent sign must be taken literally. In a LIKE pattern % stands
      // for any characters, so 'O%Neil' would find the O'Neil orders if it were passed on
      // unescaped; it has to find none.
      expect(await count({ poNumberFilter: "O'Neil 100%" })).toEqual([0, 2]);
      expect(await count({ poNumberFilter: 'O%Neil' })).toEqual([0, 0]);
      expect(await count({ placedByFilter: 'Marcus Oyelaran' })).toEqual([1, 0]);
      expect(await count({ catalogNumberFilter: 'ld6-30wh', sourceFilter: 'web' })).toEqual([1, 0]);
      expect(await count({ totalStart: '$1', totalEnd: 'a lot' })).toEqual([0, 0]);
    });

    it('wait for one decision of the approver, and are no business of other customers', async () => {
      const { ask, list } = await signedIn('approver@tarnwick.example');
      const [{ Id: webOrderId }] = (await list({ statusFilter: 'Pending Approval' })).web.records;
      expect(await (await signedIn()).ask('WebOrderDetail', { webOrderId })).toBe(400);
      // This user may open the order but gets no buttons. The check has to come before the
      // decision, since afterwards the buttons are gone for the approver too.
      const buyer = await signedIn('limited@tarnwick.example');
      expect((await buyer.ask('WebOrderDetail', { webOrderId })).showApproveRejectButtons).toBe(false);

      const decide = (rejected: boolean) =>
        ask('ApproveRejectWebOrder', { webOrderId, rejected, approvedRejectedNotes: '' });
      expect((await ask('WebOrderDetail', { webOrderId })).showApproveRejectButtons).toBe(true);
      // Rejects first and then tries to approve. The second call gets 400 and must not overturn
      // the first, so the order still reads Rejected below.
      expect([await decide(true), await decide(false)]).toEqual(['success', 400]);
      expect(await ask('WebOrderDetail', { webOrderId })).toMatchObject({
        showApproveRejectButtons: false,
        webOrder: { Display_Status__c: 'Rejected' },
      });
    });

    it('fill the cart again, and are shared with real addresses only', async () => {
      const { ask, list, cartId } = await signedIn();
      const [{ Id: orderId }] = (await list({ poNumberFilter: 'OPM-1188' })).sales.records;
      // Emptying the cart first makes the total of 3 come from the reordered order alone. The
      // website id takes a second login because signedIn does not return it.
      await ask('RemoveAllCartItems', {
        cartId,
        websiteId: (await generalData((await login()).access_token)).website.Id,
      });
      const reply = await ask('Reorder', { orderId, cartId });
      expect(reply).toMatchObject({ success: true, currentCart: { Total_Cart_Items__c: 3 } });
      // Reordering the same order again leaves the total at 3, where a plain addition of the lines
      // would give 6.
      expect((await ask('Reorder', { orderId, cartId })).currentCart.Total_Cart_Items__c).toBe(3);

      const share = (emailList: string) => ask('ShareOrder', { orderId, emailList });
      // One bad entry refuses the whole list, and the message names it. In the list below, the
      // semicolon and the comma both separate, and the empty entry between them is skipped.
      expect(await share('a@b.example,joe')).toMatchObject({
        result: 'failure',
        resultMessage: 'joe is not a valid email address.',
      });
      expect(await share('a@b.example;,c@d.example')).toMatchObject({ result: 'success' });
    });
  });

  it("pages through the invoices, credit memos and statements of the user's accounts, as filtered", async () => {
    const { access_token } = await login();
    const { website } = await generalData(access_token);
    const ask = async (path: string, body: object, token = access_token) => {
      const reply = await post(`/services/apexrest/Mobile/${path}`, { websiteId: website.Id, ...body }, token);
      return reply.ok ? reply.json() : reply.status;
    };
    const paged = { pageNumber: 1, pageSize: 25, sortBy: 'Created_On__c', sortDir: 'DESC', approvedFilter: '' };
    const numbers = async (path: string, filter: object) =>
      ((await ask(path, { ...paged, ...filter })) ?? []).map((row: { SR_Number__c: string }) => row.SR_Number__c);
    for (const path of ['InvoicesList', 'CreditMemosList']) {
      // Two pages of 25 must give 50 different numbers, which rules out an overlap between pages.
      // A page far beyond the end is empty and not an error; numbers also turns a null answer into
      // an empty list.
      const found = [...(await numbers(path, {})), ...(await numbers(path, { pageNumber: 2 }))];
      expect(new Set(found).size).toBe(50);
      expect(await numbers(path, { pageNumber: 1000 })).toEqual([]);
    }
    const filter = {
      invoicePoNumberFilter: 'opm-1188',
      invoiceCatalogNumberFilter: 'emt100',
      invoiceTotalStart: '$10',
    };
    const [number] = await numbers('InvoicesList', filter);
    expect(await numbers('InvoicesList', { ...filter, approvedFilter: 'approved' })).toEqual([]);

    const [{ Id: creditMemoId }] = await ask('CreditMemosList', { ...paged, memoPoNumberFilter: 'OPM-1188' });
    const detail = { creditMemoId, showOrdersAndInvoices: true };
    const { memoLines, orderLineOrderDetails } = await ask('CreditMemoDetail', detail);
    const original = memoLines[0].line.ZUVweb_Original_SO_Line_ID__c;
    // The credit memo and the invoice are found by the same purchase order number. The details are
    // keyed by the id of the original order line, and under the first memo line's key there must
    // be that one invoice.
    expect(orderLineOrderDetails[original]).toEqual([{ SR_Number__c: number }]);
    const { access_token: stranger } = await login('approver@tarnwick.example');
    expect(await ask('CreditMemoDetail', detail, stranger)).toBe(400);

    const months = { sortBy: 'Year__c', sortDir: 'ASC', pageNumber: 1 };
    const [first] = await ask('GetStatements', months);
    // Months are padded to two digits, so March becomes 03 before the slash. Using the same month
    // as start and end leaves one statement for each account, which the comparison with the set of
    // accounts checks.
    const period = `${String(first.Month_Number__c).padStart(2, '0')}/${first.Year__c}`;
    const ofMonth = await ask('GetStatements', { ...months, startMonthYear: period, endMonthYear: period });
    expect(ofMonth.length).toBe(new Set(ofMonth.map((each: { Account__c: string }) => each.Account__c)).size);
    // The token travels in the address as sessionId, and no authorization header is sent. That
    // makes the log check at the end of this test matter: a log that copied addresses in full
    // would contain the token.
    const document = `/services/apexrest/CustomerStatementProxy?statementId=${first.Id}&sessionId=`;
    expect((await post(document + stranger)).status).toBe(400);
    expect(await (await post(document + access_token)).text()).toMatch(/^%PDF/);
    expect(await (await get('/standin/log')).text()).not.toContain(access_token);
  });

  it('signs in at the payment site once, and only who may pay', async () => {
    const tokens = await Promise.all([login(), login('standard@tarnwick.example')]);
    const { website } = await generalData(tokens[0].access_token);
    const [allowed, refused] = await Promise.all(
      tokens.map((token) => post('/services/apexrest/Mobile/Billtrust', { websiteId: website.Id }, token.access_token)),
    );
    expect(refused.status).toBe(403);
    const address = await allowed.json();
    // The address carries its own right of entry, as neither fetch sends a token. The first visit
    // uses it up, so the two must run one after the other.
    expect([(await fetch(address)).status, (await fetch(address)).status]).toEqual([200, 403]);
  });

  it('fails as often as a test asks', async () => {
    await post('/standin/faults', { path: '/probe', status: 503, times: 1 });
    // The path is treated as a pattern: 'prob.$' matches /probe only if the dot stands for any
    // character. Both faults fit the same address and are used up in the order they were set, one
    // request each, so the third request gets a normal answer.
    await post('/standin/faults', { path: 'prob.$', drop: true, times: 1 });
    expect((await get('/probe')).status).toBe(503);
    await expect(get('/probe')).rejects.toThrow();
    expect((await get('/probe')).status).toBe(200);
  });

  it('lets a request arrive after its connection broke', async () => {
    const { access_token } = await login();
    // The request is lost from the client's view but held back by the server. This mirrors the
    // case in which a client sees an error and the change still happens later.
    await post('/standin/faults', { path: '/services/apexrest/Mobile/Discussion/Post/Add', strays: true });
    const ask = (path: string, body: object) => post(`/services/apexrest/Mobile/${path}`, body, access_token);
    const { discussions } = await (await ask('DiscussionList', firstPage)).json();
    const discussionId = discussions[0].Id;
    const isThere = async () => (await (await ask('Discussion', { discussionId })).text()).includes('Late panel');
    // The body is read as well, so the expectation holds whether the connection breaks before the
    // headers or while the text is arriving.
    await expect(
      ask('Discussion/Post/Add', { discussionId, comment: 'Late panel' }).then((reply) => reply.text()),
    ).rejects.toThrow();
    expect(await isThere()).toBe(false);
    await post('/standin/arrivals');
    // Polls because the held request may still be in progress when the call to arrivals has been
    // answered.
    await expect.poll(isThere).toBe(true);
  });

  it('runs no page that a user has uploaded, and keeps tokens and passwords out of its log', async () => {
    const { access_token, refresh_token } = await login();
    const ask = async (path: string, body: object) =>
      (await post(`/services/apexrest/Mobile/${path}`, body, access_token)).json();
    const discussionId = (await ask('DiscussionList', firstPage)).discussions[0].Id;
    const upload = await ask('DiscussionAttachment/Add', { discussionId, attachmentName: 'a.html' });
    const form = new FormData();
    // The fields are appended before the file, the order that the document uploads above also
    // need.
    for (const [name, value] of Object.entries(upload.parameters)) form.append(name, value as string);
    form.append('file', new File(['<script>'], 'a.html', { type: 'text/html' }));
    await fetch(upload.formUrl, { method: 'POST', body: form });
    const { postAttachments } = await ask('Discussion', { discussionId });
    const { filePath } = postAttachments.find((each: { fileName: string }) => each.fileName === 'a.html');
    // The header tells a browser to download the file instead of displaying it, so the script
    // inside would not run under the server's address.
    expect((await fetch(filePath)).headers.get('content-disposition')).toBe('attachment');

    // Sends the refresh token once more, so that all three secrets have passed through the server
    // before the log is read. Filtering the list, instead of testing each one, makes a failure
    // show which of them was found.
    await exchange({ grant_type: 'refresh_token', refresh_token });
    const log = await (await get('/standin/log')).text();
    expect([refresh_token, access_token, PASSWORD].filter((secret) => log.includes(secret))).toEqual([]);
  });
});
