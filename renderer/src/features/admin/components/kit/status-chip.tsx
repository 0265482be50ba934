/*
 * Shows a state as a coloured badge with a dot: `statusTone` turns the status into a tone, and the
 * tone picks both colours.
 */
import { Badge, type BadgeVariant } from '@/components/ui/badge';
import { cn } from '@/lib/cn';
import { type AdminStatusTone, statusTone } from '../../lib/status-tone';

/**
 * Typed by tone, so a tone added without a look here fails to compile.
 */
const LOOKS: Readonly<Record<AdminStatusTone, { variant: BadgeVariant; dot: string }>> = {
  neutral: { variant: 'default', dot: 'bg-foreground-subtle' },
  positive: { variant: 'success', dot: 'bg-success' },
  attention: { variant: 'warning', dot: 'bg-warning' },
  critical: { variant: 'danger', dot: 'bg-danger' },
  info: { variant: 'info', dot: 'bg-info' },
};

/** The server's word for a state decides the colour; callers can't choose one. */
export function StatusChip({
  status,
  label,
}: {
  /**
   * Only picks the colour; the text on screen is `label`, which the caller translates.
   */
  status: string | null | undefined;
  label: string;
}) {
  const { variant, dot } = LOOKS[statusTone(status)];
  return (
    <Badge variant={variant} className="gap-1.5">
      <span aria-hidden className={cn('size-1.5 rounded-full', dot)} />
      {label}
    </Badge>
  );
}
