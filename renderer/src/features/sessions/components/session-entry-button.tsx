import { resolveItemDisplayStatus, sessionSetProgress } from '@shared/training/session-status';
import { SUPERSET_LABELS } from '@shared/training/supersets';
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { cn } from '@/lib/cn';
import type { SessionEntry } from '../lib/session-writes';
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
  const status = resolveItemDisplayStatus(entry.row.status, isFinished);
  const superset = SUPERSET_LABELS[entry.row.superset_id ?? ''];
  return (
    <button
      type="button"
      aria-current={isFocused}
      className={cn(
        'flex h-13 w-full items-center gap-2 rounded-control border px-2 text-left hover:bg-surface-2',
        isFocused ? 'border-edge bg-surface-2' : 'border-transparent',
        status === 'completed' && 'bg-success-surface',
      )}
      onClick={onClick}
    >
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-2">
          <span title={name} className="truncate font-medium">
            {name}
          </span>
          {superset && <Badge variant="info">{superset}</Badge>}
        </span>
        <span className="figures block text-2xs text-foreground-muted">
          {t('workouts.session.setsRatio', { ...sessionSetProgress([entry]) })}
        </span>
      </span>
      <SessionStatusBadge status={status} />
    </button>
  );
}
