/*
 * Runs events, maps and breadcrumbs through the scrubbers with the real `fnv1a` as hash, so that
 * expected pseudonyms are computed here instead of being written out. A full event shows that
 * nothing slips through any of its fields, and the table then takes one pattern or key rule at a
 * time. The cyclic case covers the depth limit and the caller's ownership of its data. The last
 * table is about the switch that decides whether anything is reported.
 */
import { expect, it } from 'vitest';
import { fnv1a } from '../core/fnv1a';
import { errorReportingEnabled } from './identity';
import { scrubBreadcrumbWith, scrubEventWith, scrubMapWith } from './scrub';

const ID = '3f2b8c1e-7a44-4d0b-9c55-0e6f1a2b3c4d';
const PSEUDONYM = fnv1a(ID);

it('leaves no id or address anywhere in an event', () => {
  const event = scrubEventWith(
    {
      user: { id: ID, email: 'a@b.example', ip_address: '10.0.0.1' },
      message: `No client ${ID}`,
      request: { url: `/clients/${ID}`, query_string: 'mail=a%40b.example' },
      exception: { values: [{ value: `${ID} of a@b.example` }] },
      extra: { client_id: ID, note: 'plain', [ID]: [{ ID }] },
      tags: { mail: 'a@b.example' },
      contexts: { sync: { row: ID } },
      breadcrumbs: [{ message: ID, data: { url: `/x/${ID}` } }],
    },
    fnv1a,
  );
  // Searching the serialised event also covers keys and nested lists, such as the id that is
  // itself a key of `extra`.
  expect(JSON.stringify(event)).not.toMatch(/3f2b8c1e|b\.example|10\.0\.0\.1/);
  expect(event).toMatchObject({
    user: { id: PSEUDONYM },
    extra: { client_id: PSEUDONYM, note: 'plain' },
  });
});

it.each([
  [{ text: 'Bearer abc.def refused' }, { text: 'Bearer [redacted] refused' }],
  [{ text: 'got eyJhbGc.eyJ1c2Vy.c2ln' }, { text: 'got [redacted]' }],
  [{ text: '/f?X-Amz-Signature=12ab&v=1' }, { text: '/f?X-Amz-Signature=[redacted]&v=1' }],
  [{ text: '{"refresh_token":"abc"}' }, { text: '{"refresh_token":"[redacted]"}' }],
  [
    { text: `Unexpected token 'A', ..."ll_name":Aylin Kr"... is not valid JSON` },
    { text: `Unexpected token 'A', ..."[redacted]"... is not valid JSON` },
  ],
  [
    { text: "ENOENT: no such file or directory, open 'E:\\Clients\\Aylin K.pdf'" },
    { text: "ENOENT: no such file or directory, open '[redacted]'" },
  ],
  [{ text: 'spawn C:\\Users\\Lena Vogt\\x.exe' }, { text: 'spawn C:\\Users\\[redacted]' }],
  [
    { accessToken: 'x', 'User-Agent': 'y', email: null },
    { accessToken: '[redacted]', 'User-Agent': '[redacted]', email: null },
  ],
  [
    { clientId: 'c1', user_id: 7, trainer_id: PSEUDONYM },
    { clientId: fnv1a('c1'), user_id: 7, trainer_id: PSEUDONYM },
  ],
])('scrubs %j', (given, scrubbed) => {
  // The number 7 stays because only text is hashed under an identifier key, and a value that is
  // already a pseudonym isn't hashed again.
  expect(scrubMapWith(given, fnv1a)).toEqual(scrubbed);
});

it('redacts what is too deep, and leaves the data of its caller alone', () => {
  const data: Record<string, unknown> = { mail: 'a@b.example' };
  // The data contains itself, so only the depth limit ends the descent. `JSON.stringify` would
  // throw if the copy were still cyclic.
  data.again = data;
  const text = JSON.stringify(scrubBreadcrumbWith({ data }, fnv1a));
  expect(text).toContain('"again":"[redacted]"');
  expect(text).not.toContain('b.example');
  expect(data.mail).toBe('a@b.example');
});

it.each([
  ['https://collector', true, '', true],
  ['https://collector', false, '1', true],
  ['https://collector', false, 'true', false],
  ['', true, '1', false],
])(
  'with collector %j, packaged %s and force %j reporting is %s',
  (collector, packaged, force, on) => {
    // An empty collector outweighs both other values, and only the exact text `1` forces reports
    // from an unpackaged build.
    expect(errorReportingEnabled(collector, packaged, force)).toBe(on);
  },
);
