/*
 * Renders a small button with an icon and a label, either as a toggle or as a plain action.
 * Without `selected` React leaves aria-pressed out, so an action isn't announced as a toggle.
 */
import type { MouseEvent } from 'react';
import { UIcon } from '@/components/ui';
import { pressedOnce } from '@/components/ui/remove-button';
import { cn } from '@/lib/cn';
import type { IconName } from '@/styles/icon-names';

/**
 * Applied only to the icon of a selected chip. The empty class of secondary, the default tone,
 * leaves the icon in the colour of the text around it.
 */
const ICON_TONES = {
  info: 'text-info-ink',
  accent: 'text-accent-ink',
  warning: 'text-warning-ink',
  secondary: '',
} as const;

interface SetFlagChipProps {
  icon: IconName;
  label: string;
  /** Absent on a chip that is an action rather than a toggle. */
  selected?: boolean;
  /** Colours the icon while the chip is selected. */
  tone?: keyof typeof ICON_TONES;
  disabled?: boolean;
  onClick: (event: MouseEvent<HTMLButtonElement>) => void;
}

export const SetFlagChip = ({
  icon,
  label,
  selected,
  tone = 'secondary',
  disabled,
  onClick,
}: SetFlagChipProps) => (
  <button
    ref={pressedOnce}
    type="button"
    aria-pressed={selected}
    disabled={disabled}
    className={cn(
      'flex h-6 items-center gap-1 rounded-control px-2 text-2xs enabled:hover:bg-surface-3 disabled:opacity-50',
      selected ? 'bg-surface-2 font-medium' : 'text-foreground-muted',
    )}
    onClick={onClick}
  >
    <UIcon name={icon} size={11} className={cn(selected && ICON_TONES[tone])} />
    {label}
  </button>
);
