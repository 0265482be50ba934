/*
 * Checks the rules of the intake feature from the inbox to adoption: how a submission becomes a
 * row, which links its contact data gives, what an adopt request contains and which message a
 * refusal leads to. Most cases call the pure functions directly with a submission built by one
 * factory. The case about trainers who left renders the form's hook instead, because it depends on
 * the roles in the lookup store.
 */
import type { IntakeSubmission } from '@shared/surveys/intake';
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { withCache } from '@/test/with-cache';
import { useAdoptForm } from '../hooks/use-adopt-form';
import {
  deriveAdoptDefaults,
  deriveTrainerIds,
  needsLinkLookup,
  toAdoptRequest,
} from './adopt-defaults';
import { describeAdoptError, describeLinkError } from './intake-errors';
import {
  buildIntakeRows,
  mailtoHref,
  telHref,
  toIntakeRow,
  whatsAppNumber,
} from './intake-inbox-model';

/**
 * A fixed moment, so that the day counts below don't depend on when the tests run.
 */
const NOW = Date.parse('2026-08-25T12:00:00Z');
const MATCH = { contract_id: 'contract', client_id: 'client', client_name: 'Ida' };

/**
 * The given fields are spread last and so replace the defaults; a case names only what it is
 * about.
 */
const submission = (fields: Partial<IntakeSubmission> = {}): IntakeSubmission => ({
  id: 'a',
  link_id: 'link',
  link_label: '',
  survey_id: 'survey',
  survey_name: 'Start',
  first_name: 'Ida',
  last_name: 'Roth',
  email: 'ida@post.example',
  phone: null,
  lang: 'de',
  status: 'new',
  created_at: '2026-08-20T00:00:00Z',
  duration_ms: 0,
  purge_at: null,
  match: null,
  adopted: null,
  invitation: null,
  ...fields,
});

// From 25 August to 2 September is 8 days at either hour, since days are counted by the calendar.
// The purge in November lies beyond the 14 days of warning, and a same_email_count of 1 is no
// repetition.
it.each<[Partial<IntakeSubmission>, object]>([
  [{ purge_at: '2026-09-02T09:00:00Z' }, { badges: ['purgeSoon'], daysUntilPurge: 8 }],
  [{ purge_at: '2026-09-02T18:20:00Z' }, { daysUntilPurge: 8 }],
  [{ purge_at: '2026-09-02T09:00:00Z', status: 'rejected' }, { badges: [] }],
  [{ purge_at: '2026-11-22T09:00:00Z', same_email_count: 1 }, { badges: [] }],
  [{ match: MATCH, same_email_count: 2 }, { badges: ['match', 'sameEmail'] }],
  [{ first_name: '', last_name: '' }, { displayName: 'ida@post.example' }],
])('shows a submission with %j', (fields, row) => {
  expect(toIntakeRow(submission(fields), NOW)).toMatchObject(row);
});

// The adopted 'b' drops out under 'new', and 'c' leads because it is three days younger. The
// search has to find "Plakat-Aktion" despite the small letters and the missing hyphen.
it('filters, searches and lists the newest first', () => {
  const all = [
    submission(),
    submission({ id: 'b', status: 'adopted' }),
    submission({ id: 'c', link_label: 'Plakat-Aktion', created_at: '2026-08-23T00:00:00Z' }),
  ];
  expect(buildIntakeRows(all, 'new', '').map(({ id }) => id)).toEqual(['c', 'a']);
  expect(buildIntakeRows(all, 'all', 'plakat aktion').map(({ id }) => id)).toEqual(['c']);
});

// A national number can be called but not chatted with, as its country is unknown. "+49" has two
// digits, fewer than the six that either link needs.
it.each([
  ['+49 (151) 234-5678', 'tel:+491512345678', '491512345678'],
  ['+49 (0)151 2345678', 'tel:+491512345678', '491512345678'],
  ['0049 151 2345678', 'tel:00491512345678', '491512345678'],
  ['0151 2345678', 'tel:01512345678', null],
  ['+49', null, null],
  [null, null, null],
])('dials %s', (phone, call, chat) => {
  expect([telHref(phone), whatsAppNumber(phone)]).toEqual([call, chat]);
});

it("lets a stranger's address add nothing to the mail", () => {
  expect(mailtoHref('a@b?bcc=c', 'A & B')).toBe('mailto:a%40b%3Fbcc%3Dc?subject=A%20%26%20B');
});

// The contract id 'x' and the blank title are planted in the form: without a match, neither may
// reach the request.
it('lets the match alone decide how a submission is adopted', () => {
  const fresh = {
    ...deriveAdoptDefaults(submission()),
    client_contract_id: 'x',
    contract_title: ' ',
  };
  expect(toAdoptRequest(fresh)).toEqual({
    mode: 'new',
    assign_trainer_ids: [],
    send_invitation: true,
    copy_phone: false,
  });
  expect(toAdoptRequest(deriveAdoptDefaults(submission({ match: MATCH })))).toMatchObject({
    mode: 'existing',
    client_contract_id: 'contract',
    send_invitation: false,
  });
});

// The acting trainer is only the fallback for an empty list. An empty list is still a known one,
// so it needs no lookup either.
it.each([
  [['t'], true, ['t']],
  [[], true, ['me']],
  [[], false, []],
])("presets the link's trainers %j, acting as a trainer: %s", (ids, actorIsTrainer, expected) => {
  expect(needsLinkLookup(submission({ link_assign_trainer_ids: ids }))).toBe(false);
  expect(
    deriveTrainerIds({ link: { assign_trainer_ids: ids }, actorUserId: 'me', actorIsTrainer }),
  ).toEqual(expected);
});

// The store knows a role for 'ann' alone, so 'ben' must drop out of the preset.
it("leaves out the link's trainers who have left the team", () => {
  const role = { id: 'role', user_id: 'ann', role: 'trainer' };
  useLookupStore.setState({ roles: [role] });
  const ids = ['ann', 'ben'];
  const { result } = renderHook(
    () => useAdoptForm(submission({ link_assign_trainer_ids: ids }), ''),
    withCache(),
  );
  expect(result.current.form.assign_trainer_ids).toEqual(['ann']);
});

// An unknown reason under the right code and a known one under another code both fall back to
// 'generic'. Only the last part of each message key is compared.
it('never shows a reason that it does not know', () => {
  const refusal = (code: string, reason: string) => ({ code, details: { reason } });
  const keys = [
    describeLinkError(refusal('INTAKE_LINK_INVALID', 'from_the_future')),
    describeLinkError(refusal('OTHER', 'link_quota')),
    describeAdoptError(refusal('INTAKE_ADOPT_CONFLICT', 'email_is_staff')),
    describeAdoptError({ status: 404 }),
  ].map(({ messageKey }) => messageKey.split('.').at(-1));
  expect(keys).toEqual(['generic', 'generic', 'email_is_staff', 'notFound']);
});
