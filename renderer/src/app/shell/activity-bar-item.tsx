import { CountBadge } from '@/components/ui/count-badge';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { ActivityTooltipButton } from './activity-tooltip-button';

interface ActivityBarItemProps {
  icon: IconName;
  /** Its name and tooltip. The bar is narrow, so `compactLabel` is what appears under the icon. */
  label: string;
  compactLabel: string;
  current?: boolean;
  /** Disables the item, and explains why in its tooltip. */
  disabledReason?: string | undefined;
  count?: number;
  tourAnchor?: string;
  onClick: () => void;
}

export function ActivityBarItem({
  icon,
  label,
  compactLabel,
  current = false,
  disabledReason,
  count = 0,
  tourAnchor,
  onClick,
}: ActivityBarItemProps) {
  const isDisabled = disabledReason !== undefined;
  const isCurrent = current && !isDisabled;
  return (
    <ActivityTooltipButton
      title={disabledReason ?? label}
      aria-label={label}
      aria-current={isCurrent ? 'page' : undefined}
      // Not `disabled`: it must still take the focus and the pointer to show its reason.
      aria-disabled={isDisabled || undefined}
      data-coach-tour={tourAnchor}
      onClick={isDisabled ? undefined : onClick}
      className="relative flex h-13 w-full shrink-0 flex-col items-center justify-center gap-0.5 text-2xs text-foreground-muted -outline-offset-2 not-aria-disabled:hover:text-foreground aria-disabled:opacity-50 aria-[current]:font-medium aria-[current]:text-foreground"
    >
      {/* Beside the glyph: the longest labels take the whole width. */}
      {isCurrent && <span className="absolute top-2 left-0 h-5 w-0.75 rounded-r-full bg-accent" />}
      <UIcon name={icon} size={18} />
      <span className="max-w-full truncate">{compactLabel}</span>
      <span className="absolute top-1 left-10 flex">
        <CountBadge count={count} />
      </span>
    </ActivityTooltipButton>
  );
}
