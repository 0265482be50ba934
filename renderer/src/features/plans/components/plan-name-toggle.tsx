import { useLayoutEffect, useRef } from 'react';
import { UIcon } from '@/components/ui';

interface PlanNameToggleProps {
  name: string;
  /** False where the row has a tooltip of its own. */
  hasTooltip?: boolean;
  isOpen: boolean;
  onToggle: () => void;
}

/** A plan's name, which unfolds its editor and brings that to the top of the page. */
export function PlanNameToggle({ name, hasTooltip = true, isOpen, onToggle }: PlanNameToggleProps) {
  const ref = useRef<HTMLButtonElement>(null);
  const wasOpen = useRef(isOpen);
  useLayoutEffect(() => {
    if (isOpen && !wasOpen.current) ref.current?.closest('section')?.scrollIntoView();
    wasOpen.current = isOpen;
  }, [isOpen]);
  return (
    <button
      ref={ref}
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
}
