/*
 * Draws one submission of the inbox as a pressable row with name, date, email, origin and badges.
 * The row's values arrive ready made; what is chosen here is the colour and the text of its
 * badges.
 */
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import type { BadgeVariant } from '@/components/ui/badge';
import { formatDate } from '@/lib/format';
import type { IntakeRow, IntakeRowBadge } from '../../lib/intake-inbox-model';

/**
 * The Record type demands a colour for every IntakeRowBadge, so a new badge without one fails the
 * type check.
 */
const TONES: Record<IntakeRowBadge, BadgeVariant> = {
  match: 'info',
  invitationPending: 'default',
  invitationAccepted: 'success',
  invitationExpired: 'warning',
  invitationRevoked: 'warning',
  purgeSoon: 'warning',
  sameEmail: 'info',
};

export function InboxRow({
  row,
  isActive,
  onClick,
}: {
  row: IntakeRow;
  isActive: boolean;
  onClick: () => void;
}) {
  const { t } = useTranslation();
  // All badge texts get both figures and take what they need. Missing values fall back: no
  // daysUntilPurge and a sameEmailCount of 3 give days 0 and count 3.
  const figures = { days: row.daysUntilPurge ?? 0, count: row.sameEmailCount ?? 2 };
  return (
    <button
      type="button"
      aria-pressed={isActive}
      onClick={onClick}
      className="block w-full rounded-control p-2 text-left -outline-offset-2 hover:bg-surface-2 aria-pressed:bg-surface-2"
    >
      <span className="flex items-baseline justify-between gap-2">
        <span className="truncate font-medium" title={row.displayName}>
          {row.displayName}
        </span>
        <span className="figures text-2xs text-foreground-subtle">{formatDate(row.createdAt)}</span>
      </span>
      <span className="block truncate text-2xs text-foreground-muted">{row.email}</span>
      <span className="block truncate text-2xs text-foreground-subtle">
        {[row.linkLabel, row.surveyName].filter(Boolean).join(' · ')}
      </span>
      <span className="mt-1 flex flex-wrap gap-1 empty:hidden">
        {row.badges.map((badge) => (
          <Badge key={badge} variant={TONES[badge]}>
            {t(`surveys.intake.badges.${badge}`, figures)}
          </Badge>
        ))}
      </span>
    </button>
  );
}
