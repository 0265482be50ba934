/*
 * Draws a button that shows one figure with its label and hint, in one of three states: failed,
 * loading or ready. The failed state wins over the others and decides the colour, the figure, the
 * text below it and what a click does. The tile holds no state of its own, so the parent supplies
 * the count and reacts to the clicks.
 */
import { useTranslation } from 'react-i18next';
import { Spinner } from '@/components/ui/spinner';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { cn } from '@/lib/cn';

const TONES = {
  neutral: { border: 'border-hairline', ink: 'text-foreground-subtle' },
  attention: { border: 'border-warning/40', ink: 'text-warning-ink' },
  critical: { border: 'border-danger/50', ink: 'text-danger-ink' },
  info: { border: 'border-info/40', ink: 'text-info-ink' },
} as const;

export interface OverviewTileProps {
  label: string;
  hint: string;
  /** Undefined while it is being read. */
  count: number | undefined;
  icon: IconName;
  tone: keyof typeof TONES;
  onOpen: () => void;
  /** A query behind the count failed: a wrong count would be worse than none. */
  unavailable?: boolean;
  /**
   * Takes the place of onOpen for as long as unavailable is set.
   */
  onRetry?: () => void;
}

export function OverviewTile({
  label,
  hint,
  count,
  icon,
  tone,
  onOpen,
  unavailable,
  onRetry,
}: OverviewTileProps) {
  const { t } = useTranslation();
  // A zero is good news, and doesn't shout.
  const { border, ink } = TONES[unavailable || !count ? 'neutral' : tone];
  // The figure falls back with ??, so a count of 0 is printed and only a missing one gives the
  // spinner. With a count of 5 and unavailable set, the tile still turns neutral, shows the dash
  // and offers the retry.
  return (
    <button
      type="button"
      onClick={unavailable ? onRetry : onOpen}
      className={cn(
        'flex flex-col gap-2 rounded-card border p-4 text-left hover:bg-surface-2',
        border,
      )}
    >
      <span className="flex w-full items-center gap-2 font-medium">
        <UIcon name={icon} size={14} className={ink} />
        <span className="flex-1">{label}</span>
        <UIcon name="chevron-right" size={14} className="text-foreground-subtle" />
      </span>
      <span className={cn('figures flex h-7 items-center font-semibold text-lg', ink)}>
        {unavailable ? '—' : (count ?? <Spinner size="sm" />)}
      </span>
      <span className="text-2xs text-foreground-muted">
        {unavailable ? t('common.error') : hint}
        {unavailable && <span className="ml-2 text-accent-ink">{t('common.retry')}</span>}
      </span>
    </button>
  );
}
