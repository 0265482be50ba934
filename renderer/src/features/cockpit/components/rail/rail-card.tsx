/*
 * Supplies the frame of a rail card and the rows inside it that can be clicked. A row asks the
 * list of offered panels whether its target exists for this viewer, and otherwise shows the same
 * content without a button.
 */
import type { ReactNode } from 'react';
import { type IconName, UIcon } from '@/components/ui/uicon';
import type { ClientPanelId } from '@/lib/client-panels';
import { cn } from '@/lib/cn';
import { useIsOffered } from '../panel-links';

export const RailCard = ({
  icon,
  title,
  children,
}: {
  icon: IconName;
  title: string;
  children: ReactNode;
}) => (
  <section aria-label={title} className="pt-3 pb-4">
    <h3 className="mb-3 flex items-center gap-2 font-semibold">
      <UIcon name={icon} className="text-foreground-muted" />
      {title}
    </h3>
    {children}
  </section>
);

interface RailButtonProps {
  /** The panel that it opens, if any: where that isn't offered, the row is plain. */
  panel?: ClientPanelId | undefined;
  hasChevron?: boolean;
  onClick: () => void;
  children: ReactNode;
}

/**
 * Without a panel the row is always a button. With one, it needs WithOfferedPanels above it: the
 * default list is empty, so every panel would count as not offered.
 */
export function RailButton({ panel, hasChevron, children, ...button }: RailButtonProps) {
  const isOffered = useIsOffered();
  // The negative margin and the extra 16px cancel out the padding, so the text stays in line with
  // the card while the hover surface reaches beyond it.
  const row = '-mx-2 flex min-h-7 w-[calc(100%+16px)] items-center gap-2 px-2 py-1 text-left';
  // The plain row drops the click handler and the chevron but keeps the layout.
  if (panel && !isOffered(panel)) return <div className={row}>{children}</div>;
  return (
    <button type="button" {...button} className={cn(row, 'rounded-control hover:bg-surface-2')}>
      {children}
      {hasChevron && <UIcon name="chevron-right" size={12} className="text-foreground-subtle" />}
    </button>
  );
}
