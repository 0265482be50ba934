import { Activity, type ReactNode, useContext, useId, useState } from 'react';
import { usePointing } from '@/hooks/use-pointing';
import { cn } from '@/lib/cn';
import { ViewActivity } from '@/lib/query/view-activity';
import { DrawnAhead } from '@/lib/tabs/drawn-ahead';
import { UIcon } from './uicon';

export interface AccordionProps {
  children: ReactNode;
  className?: string;
}

export function Accordion({ children, className }: AccordionProps) {
  return (
    <div
      className={cn(
        // Clipped, not hidden: a hidden overflow would catch the headers that stick to the page.
        'divide-y divide-hairline overflow-clip rounded-card border border-hairline',
        className,
      )}
    >
      {children}
    </div>
  );
}

export interface AccordionItemProps {
  id: string;
  title: string;
  icon?: ReactNode;
  /** At the right end of the header, such as a count. */
  badge?: ReactNode;
  defaultOpen?: boolean;
  /** When given, the caller keeps the state and handles `onToggle`. */
  open?: boolean;
  onToggle?: (id: string, open: boolean) => void;
  children: ReactNode;
  className?: string;
  disabled?: boolean;
}

/**
 * A panel whose content is kept with its drafts once it was open. Before that it is only drawn, out
 * of sight, while the pointer rests on the header.
 */
export function AccordionItem({
  id,
  title,
  icon,
  badge,
  defaultOpen = false,
  open,
  onToggle,
  children,
  className,
  disabled = false,
}: AccordionItemProps) {
  const ownId = useId();
  const headerId = `accordion-header-${ownId}`;
  const panelId = `accordion-panel-${ownId}`;
  const [ownOpen, setOwnOpen] = useState(defaultOpen);
  const shown = open ?? ownOpen;
  const [wasOpened, setWasOpened] = useState(shown);
  if (shown && !wasOpened) setWasOpened(true);
  const [isPointedAt, setPointedAt] = useState(false);
  const isAhead = isPointedAt && !wasOpened;
  const drawing = useContext(DrawnAhead);
  const pointing = usePointing(() => id, {
    prepare: () => setPointedAt(true),
    forget: () => setPointedAt(false),
  });

  return (
    <div className={className}>
      <div className={cn(shown && 'sticky top-[var(--sticky-top,0px)] z-sticky bg-surface-1')}>
        <button
          type="button"
          id={headerId}
          aria-expanded={shown}
          aria-controls={panelId}
          disabled={disabled}
          {...pointing}
          onClick={() => {
            setOwnOpen(!shown);
            onToggle?.(id, !shown);
          }}
          className="flex min-h-[43px] w-full items-center gap-3 rounded-card px-4 py-2 text-left focus-visible:-outline-offset-4 disabled:opacity-50"
        >
          <UIcon
            name="chevron-right"
            size={14}
            className={cn(
              'text-foreground-muted transition-transform duration-200',
              shown && 'rotate-90',
            )}
          />
          {icon && <span className="flex text-foreground-muted">{icon}</span>}
          <span title={title} className="wrap-anywhere min-w-0 flex-1 font-medium">
            {title}
          </span>
          {badge}
        </button>
      </div>
      <section
        id={panelId}
        aria-labelledby={headerId}
        aria-hidden={!shown}
        inert={!shown}
        className={cn(
          'grid grid-cols-1',
          // It folds away in steps, but opens at once: its content would be held back until the last
          // of them, and laid out anew in each.
          shown
            ? 'grid-rows-[1fr]'
            : 'grid-rows-[0fr] opacity-0 transition-[grid-template-rows,opacity] duration-200',
        )}
      >
        <div className="min-h-0 overflow-clip">
          {(wasOpened || isAhead) && (
            <ViewActivity active={shown}>
              <Activity mode={isAhead ? 'hidden' : 'visible'}>
                <DrawnAhead value={isAhead ? 'anticipation' : drawing}>
                  {/* The room at the top is that of a focus ring. */}
                  <div className="pt-1 pr-4 pb-4 pl-[42px]">{children}</div>
                </DrawnAhead>
              </Activity>
            </ViewActivity>
          )}
        </div>
      </section>
    </div>
  );
}
