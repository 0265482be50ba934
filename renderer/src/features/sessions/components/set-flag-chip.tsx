import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import type { IconName } from '@/styles/icon-names';

interface SetFlagChipProps {
  icon: IconName;
  label: string;
  /** Absent on a chip that is an action rather than a toggle. */
  selected?: boolean;
  onClick: () => void;
}

export const SetFlagChip = ({ icon, label, selected, onClick }: SetFlagChipProps) => (
  <button
    type="button"
    aria-pressed={selected}
    className={cn(
      'flex h-6 items-center gap-1 rounded-md px-2 text-2xs hover:bg-surface-3',
      selected ? 'bg-surface-2 font-medium' : 'text-foreground-muted',
    )}
    onClick={onClick}
  >
    <UIcon name={icon} size={11} />
    {label}
  </button>
);
