/*
 * Draws one exercise entry as a button in a list, with its name, superset badge, completed sets
 * and status. The figures are derived from the entry on each render, and the parent decides which
 * entry has the focus.
 */
import { resolveItemDisplayStatus, sessionSetProgress } from '@shared/training/session-status';
import { SUPERSET_LABELS } from '@shared/training/supersets';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { cn } from '@/lib/cn';
import { entryStatusOf, type SessionEntry } from '../lib/session-writes';
import { SessionStatusBadge } from './session-status-badge';

interface SessionEntryButtonProps {
  entry: SessionEntry;
  name: string;
  isFocused: boolean;
  isFinished: boolean;
  onClick: () => void;
}

export function SessionEntryButton({
  entry,
  name,
  isFocused,
  isFinished,
  onClick,
}: SessionEntryButtonProps) {
  const { t } = useTranslation();
  // The helper counts over a list of entries, so a list of one gives this entry's own ratio.
  const { completed, total } = sessionSetProgress([entry]);
  // Whether the session is finished goes into both steps, as it bears on the entry's status and on
  // how that is displayed.
  const status = resolveItemDisplayStatus(entryStatusOf(entry, isFinished), isFinished);
  // An id without a label gives undefined, and then no badge is drawn.
  const superset = SUPERSET_LABELS[entry.row.superset_id ?? ''];
  // In a container of at most 230px the name takes both columns and the status moves down beside
  // the ratio. This relies on an ancestor that is a size container.
  return (
    <button
      type="button"
      aria-current={isFocused}
      className={cn(
        'grid h-13 w-full grid-cols-[1fr_auto] content-center items-center gap-x-1 rounded-control border px-2 text-left hover:bg-surface-2',
        isFocused ? 'border-edge bg-surface-2' : 'border-transparent',
        status === 'completed' && 'bg-success-surface',
      )}
      onClick={onClick}
    >
      <span className="flex min-w-0 items-center gap-2 @max-[230px]:col-span-2">
        <span title={name} className="truncate font-medium">
          {name}
        </span>
        {superset && <Badge variant="info">{superset}</Badge>}
      </span>
      <span className="figures col-start-1 row-start-2 whitespace-nowrap text-2xs text-foreground-muted">
        {t('workouts.session.setsRatio', { completed, count: total })}
      </span>
      <span className="col-start-2 row-span-2 row-start-1 flex @max-[230px]:row-span-1 @max-[230px]:row-start-2">
        <SessionStatusBadge status={status} />
      </span>
    </button>
  );
}
