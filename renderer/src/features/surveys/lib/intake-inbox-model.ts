/*
 * Turns intake submissions into the rows of an inbox. The path runs through buildIntakeRows, which
 * filters by status, maps each submission with toIntakeRow, searches the mapped rows and sorts
 * them. One value of now is handed down, so that the rows of a call count their days from the same
 * moment. Beside this stand the counts per status and the links for calling, chatting and mailing,
 * where a phone number that can't be used gives null.
 */
import { daysBetween } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import { joinName } from '@shared/people/display-name';
import {
  INTAKE_STATUSES,
  type IntakeStatusFilter,
  type IntakeSubmission,
} from '@shared/surveys/intake';
import { containsText } from '@shared/text/contains-text';
import { todayLocalKey } from '@shared/text/format-date';

export const INTAKE_STATUS_FILTERS = [...INTAKE_STATUSES, 'all'] as const;

const PURGE_WARNING_DAYS = 14;

const INVITATION_BADGES = {
  pending: 'invitationPending',
  accepted: 'invitationAccepted',
  expired: 'invitationExpired',
  revoked: 'invitationRevoked',
} as const;

export type IntakeRowBadge =
  'match' | 'purgeSoon' | 'sameEmail' | (typeof INVITATION_BADGES)[keyof typeof INVITATION_BADGES];

export interface IntakeRow extends Pick<IntakeSubmission, 'id' | 'status' | 'email' | 'match'> {
  readonly displayName: string;
  readonly linkLabel: string;
  readonly surveyName: string;
  readonly createdAt: string;
  readonly badges: readonly IntakeRowBadge[];
  readonly daysUntilPurge: number | null;
  readonly sameEmailCount: number | null;
}

/** By the calendar, since the day itself is shown beside it. */
export function daysUntil(instant: string | null, now = Date.now()): number | null {
  const day = localDay(instant);
  // A day that has passed gives 0 and not a negative number, so an overdue purge still falls under
  // the warning limit.
  return day === null ? null : Math.max(0, daysBetween(todayLocalKey(new Date(now)), day));
}

export const displayNameOf = ({ first_name, last_name, email }: IntakeSubmission): string =>
  joinName(first_name, last_name) || email;

export function toIntakeRow(submission: IntakeSubmission, now = Date.now()): IntakeRow {
  const { id, status, email, match, invitation } = submission;
  const daysUntilPurge = daysUntil(submission.purge_at, now);
  const sameEmailCount = submission.same_email_count ?? null;
  // In display order; an entry that doesn't apply is falsy and dropped by the flatMap below. Only
  // a new submission warns of its purge: 8 days ahead is within 14 and gives 'purgeSoon', but a
  // rejected one with the same date gets nothing. A sameEmailCount of 1 gives no badge.
  const badges: (IntakeRowBadge | false | null)[] = [
    match && 'match',
    invitation && INVITATION_BADGES[invitation.status],
    status === 'new' &&
      daysUntilPurge !== null &&
      daysUntilPurge <= PURGE_WARNING_DAYS &&
      'purgeSoon',
    (sameEmailCount ?? 0) > 1 && 'sameEmail',
  ];
  return {
    id,
    status,
    email,
    match,
    displayName: displayNameOf(submission),
    linkLabel: submission.link_label,
    surveyName: submission.survey_name,
    createdAt: submission.created_at,
    badges: badges.flatMap((badge) => badge || []),
    daysUntilPurge,
    sameEmailCount,
  };
}

export function buildIntakeRows(
  submissions: readonly IntakeSubmission[],
  filter: IntakeStatusFilter,
  search: string,
  now = Date.now(),
): IntakeRow[] {
  // The search comes after the mapping because displayName exists only on a row. The sort works in
  // place, but on the array that filter made, so the caller's list keeps its order.
  return submissions
    .filter(({ status }) => filter === 'all' || status === filter)
    .map((submission) => toIntakeRow(submission, now))
    .filter((row) =>
      containsText(search, row.displayName, row.email, row.linkLabel, row.surveyName),
    )
    .sort((a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt));
}

export function countByStatus(submissions: readonly IntakeSubmission[]) {
  // Each status needs its zero here: adding 1 to an absent key would give NaN.
  const counts = { new: 0, adopted: 0, rejected: 0, all: submissions.length };
  for (const { status } of submissions) counts[status] += 1;
  return counts;
}

const MIN_PHONE_DIGITS = 6;

/** "+49 (0)151…" names the national zero, which is not dialled after a country code. */
const digitsOf = (phone: string) => phone.replace(/(?<=\d\s*)\(0\)/, '').replace(/\D/g, '');

/** Only for an international number: no country is assumed. */
export function whatsAppNumber(phone: string | null): string | null {
  // Only what follows the + or 00 is kept: "0049 151 2345678" gives 491512345678, while "0151
  // 2345678" doesn't match, leaves no digits and ends as null.
  const digits = digitsOf(/^\s*(?:\+|00)(.*)/.exec(phone ?? '')?.[1] ?? '');
  return digits.length >= MIN_PHONE_DIGITS ? digits : null;
}

export function telHref(phone: string | null): string | null {
  const digits = digitsOf(phone ?? '');
  if (digits.length < MIN_PHONE_DIGITS) return null;
  // digitsOf strips the plus, so it is put back; a leading 00 consists of digits and stays as
  // typed.
  return `tel:${phone?.trim().startsWith('+') ? '+' : ''}${digits}`;
}

/**
 * Encoding keeps a ? or & within either part from starting another field of the mail.
 */
export const mailtoHref = (email: string, subject: string): string =>
  `mailto:${encodeURIComponent(email)}?subject=${encodeURIComponent(subject)}`;
