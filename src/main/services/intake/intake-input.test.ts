/*
 * Runs tables of page input through the intake schemas, and suggested names through the function
 * that cleans QR file names.
 */
import { expect, it } from 'vitest';
import {
  adoptInput,
  createLinkInput,
  listQuery,
  settingsPatch,
  updateLinkInput,
} from './intake-input';
import { safeQrFileName } from './link-qr';

const ID = '00000000-0000-4000-8000-000000000001';
/**
 * safeParse has no data when a schema refuses, so this value in the third column means that the
 * whole input is turned down.
 */
const REFUSED = undefined;

it.each([
  [
    createLinkInput,
    { survey_id: ID, label: 7, expires_at: null },
    { survey_id: ID, label: '', expires_at: null },
  ],
  [createLinkInput, { survey_id: ID, access_code: 'x'.repeat(65) }, REFUSED],
  [createLinkInput, { survey_id: ID, expires_at: 'tomorrow' }, REFUSED],
  [createLinkInput, { survey_id: ID, max_submissions: '5' }, REFUSED],
  [updateLinkInput, { label: 'Plakat', daily_cap: 1.5 }, REFUSED],
  [updateLinkInput, { daily_cap: null }, REFUSED],
  [updateLinkInput, { expires_at: null }, { expires_at: null }],
  [
    adoptInput,
    { mode: 'new', client_contract_id: ID, send_invitation: 'true' },
    { mode: 'new', send_invitation: false, copy_phone: false },
  ],
  [adoptInput, { mode: 'existing', client_contract_id: 'x' }, REFUSED],
  [settingsPatch, { other: 'x' }, REFUSED],
  [settingsPatch, { default_country: '' }, { default_country: '' }],
  [listQuery, { status: 'all', cursor: '', limit: 2.6 }, { limit: 3 }],
  [listQuery, 'everything', {}],
])('case %#: checks what a page sends', (schema, given, sent) => {
  // toEqual ignores keys that are undefined, so the blanked client_contract_id need not appear in
  // the expected object.
  expect(schema.safeParse(given).data).toEqual(sent);
});

// The first name keeps only what follows the backslash, then loses the brackets, the line break,
// the leading dots and .PNG, which leaves Plakat.
it.each([
  ['../a\\..Pla<k>at\n.PNG', 'Plakat.png'],
  ['...', 'anamnese.png'],
  ['x'.repeat(200), `${'x'.repeat(80)}.png`],
])('proposes a safe name for %j', (suggested, name) => {
  expect(safeQrFileName(suggested)).toBe(name);
});
