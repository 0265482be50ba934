import { UIcon } from '@/components/ui';

interface PlanNameToggleProps {
  name: string;
  /** False where the row has a tooltip of its own. */
  hasTooltip?: boolean;
  isOpen: boolean;
  onToggle: () => void;
}

/** A plan's name, which unfolds its editor. */
export const PlanNameToggle = ({
  name,
  hasTooltip = true,
  isOpen,
  onToggle,
}: PlanNameToggleProps) => (
  <button
    type="button"
    aria-expanded={isOpen}
    onClick={onToggle}
    className="flex h-7 min-w-0 max-w-full items-center gap-2 rounded-control font-medium"
  >
    <UIcon
      name={isOpen ? 'chevron-down' : 'chevron-right'}
      size={14}
      className="text-foreground-muted"
    />
    <span title={hasTooltip ? name : undefined} className="truncate">
      {name}
    </span>
  </button>
);
