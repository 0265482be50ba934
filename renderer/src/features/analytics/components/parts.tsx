/** The small pieces that the analytics screens are laid out with. */
import type { ReactNode } from 'react';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';

/**
 * Renders a paragraph, so the children should be text or inline elements; a div or a list isn't
 * valid inside it.
 */
export const Muted = ({ children }: { children: ReactNode }) => (
  <p className="text-foreground-muted">{children}</p>
);

/** A row of `Mini` tiles with hairlines between them. */
export const Tiles = ({ children }: { children: ReactNode }) => (
  <div className="grid auto-cols-fr grid-flow-col divide-x divide-hairline *:px-2">{children}</div>
);

/**
 * A flex or grid item doesn't shrink below its content by default. `min-w-0` lifts that limit, so
 * long labels further down can be truncated instead of widening the page.
 */
export const Stack = ({ children }: { children: ReactNode }) => (
  <div className="flex min-w-0 flex-col gap-4">{children}</div>
);

/** Cards in two columns where there is room. */
export const Columns = ({ children }: { children: ReactNode }) => (
  <div className="@container">
    <div className="grid @2xl:grid-cols-2 grid-cols-1 items-start gap-7">{children}</div>
  </div>
);

/**
 * The text is given twice: as a tooltip for the pointer and as the label of the icon. `shrink-0`
 * keeps the mark at full size beside a long heading.
 */
export const HelpMark = ({ text }: { text: string }) => (
  <span title={text} className="flex shrink-0 text-foreground-subtle">
    <UIcon name="help-circle" size={14} label={text} />
  </span>
);

/**
 * Without a help text the mark is left out and the heading stands alone.
 */
export const SectionHeader = ({ label, helpText }: { label: string; helpText?: string }) => (
  <div className="mb-2 flex items-center gap-2">
    <h3 className="font-semibold">{label}</h3>
    {helpText && <HelpMark text={helpText} />}
  </div>
);

/** A captioned list inside a card. */
export const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <section aria-label={title} className="min-w-0">
    <h4 className="mb-1 font-medium text-2xs text-foreground-subtle">{title}</h4>
    {children}
  </section>
);

interface FigureRowProps {
  label: string;
  children: ReactNode;
  /**
   * Styles the figure on the right, not the row or its label.
   */
  className?: string;
}

/**
 * Only the label gives way when space is short: it is cut to one line, with its full text in the
 * tooltip, while `shrink-0` keeps the figure whole.
 */
export const FigureRow = ({ label, children, className }: FigureRowProps) => (
  <div className="flex min-h-7 items-center justify-between gap-3">
    <span title={label} className="truncate">
      {label}
    </span>
    <span className={cn('figures flex shrink-0 items-center gap-3', className)}>{children}</span>
  </div>
);
