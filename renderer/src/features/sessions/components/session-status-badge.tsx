/*
 * Shows a session's status as a badge or as a dot with a label, both coloured through the same
 * table of tones.
 */
import { useTranslation } from 'react-i18next';
import { Badge, type BadgeVariant } from '@/components/ui/badge';
import { enumLabel } from '@/lib/enum-label';

const TONES: Readonly<Record<string, BadgeVariant>> = {
  in_progress: 'info',
  completed: 'success',
  skipped: 'warning',
  failed: 'danger',
  abandoned: 'danger',
  cancelled: 'danger',
};
/**
 * A completed session goes from success to bg-success. A status without a tone becomes default,
 * which has no entry here, so its dot is bg-edge, while its badge is secondary.
 */
const DOTS: Partial<Record<BadgeVariant, string>> = {
  info: 'bg-info',
  success: 'bg-success',
  warning: 'bg-warning',
  danger: 'bg-danger',
};

export function SessionStatusBadge({ status }: { status: string }) {
  const { t } = useTranslation();
  return (
    <Badge variant={TONES[status] ?? 'secondary'}>
      {enumLabel(t, 'workoutSessionStatus', status)}
    </Badge>
  );
}

export function SessionStatusDot({ status }: { status: string }) {
  const label = enumLabel(useTranslation().t, 'workoutSessionStatus', status);
  return (
    <span title={label} className="flex items-center gap-2 text-foreground-muted">
      <span
        className={`size-2 shrink-0 rounded-full ${DOTS[TONES[status] ?? 'default'] ?? 'bg-edge'}`}
      />
      {label}
    </span>
  );
}
