/*
 * Reduces a link's template, expiry, cap and switch to one state, in which the first obstacle
 * found decides. Reachability is read from that state, so the two agree.
 */
import { isFiniteNumber } from '../core/guards';
import type { SurveyPublicLink } from './intake';

export type PublicLinkState = 'live' | 'inactive' | 'expired' | 'exhausted' | 'templateUnpublished';

type LinkLimits = Pick<
  SurveyPublicLink,
  'is_active' | 'survey_published' | 'expires_at' | 'max_submissions' | 'submission_count'
>;

/**
 * Without a numeric cap a link is never exhausted; a missing count is taken as 0.
 */
export const isExhausted = ({ max_submissions, submission_count }: LinkLimits): boolean =>
  isFiniteNumber(max_submissions) && (submission_count ?? 0) >= max_submissions;

/**
 * The instant of expiry itself counts as expired. An unreadable date gives NaN, which fails the
 * comparison, so such a link stays open.
 */
export const isExpired = ({ expires_at }: LinkLimits, now = Date.now()): boolean =>
  Date.parse(expires_at ?? '') <= now;

/** The trainer's own switch comes last: turning it on would not help in the other states. */
export function publicLinkState(link: LinkLimits, now = Date.now()): PublicLinkState {
  if (!link.survey_published) return 'templateUnpublished';
  if (isExpired(link, now)) return 'expired';
  if (isExhausted(link)) return 'exhausted';
  return link.is_active ? 'live' : 'inactive';
}

export const isLinkReachable = (link: LinkLimits, now = Date.now()): boolean =>
  publicLinkState(link, now) === 'live';
