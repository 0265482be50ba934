/*
 * Lays each row over a live link and checks its state at one fixed instant. Rows with two
 * obstacles pin down which one wins: switched off with a cap of 0 is exhausted, as 0 submissions
 * reach it.
 */
import { expect, it } from 'vitest';
import { publicLinkState } from './public-link-state';

const NOW = '2026-08-26T12:00:00Z';
const LIVE = { is_active: true, survey_published: true, expires_at: null, max_submissions: null };

it.each([
  [{ submission_count: 9999, expires_at: 'some day' }, 'live'],
  [{ max_submissions: 3, submission_count: 2 }, 'live'],
  [{ is_active: false }, 'inactive'],
  [{ is_active: false, max_submissions: 0 }, 'exhausted'],
  [{ max_submissions: 0, expires_at: NOW }, 'expired'],
  [{ expires_at: NOW, survey_published: false }, 'templateUnpublished'],
])('calls a link with %j %s', (link, state) => {
  expect(publicLinkState({ ...LIVE, ...link }, Date.parse(NOW))).toBe(state);
});
