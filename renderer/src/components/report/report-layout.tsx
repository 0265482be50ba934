/** The frame and the rows that dashboards and reports are laid out in. */

import type { ComponentPropsWithRef, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyNote } from '@/components/ui/empty-note';
import { KpiRow } from '@/components/ui/kpi-row';
import { PageHeader } from '@/components/ui/page-header';
import { cn } from '@/lib/cn';

interface ReportPageProps {
  title: string;
  subtitle?: string;
  actions?: ReactNode;
  children: ReactNode;
}

/**
 * The header stays in place while the body scrolls. For that the body needs min-h-0, without which
 * it would grow with its content instead of scrolling. It is also a size container, so the @
 * variants of the rows inside go by its width and not the window's.
 */
export function ReportPage({ title, subtitle, actions, children }: ReportPageProps) {
  return (
    <div className="flex h-full flex-col">
      <PageHeader
        title={title}
        subtitle={subtitle}
        actions={actions}
        variant="compact"
        className="px-6"
      />
      <div className="@container min-h-0 flex-1 overflow-y-auto px-6">{children}</div>
    </div>
  );
}

/** A main column with one's own work beside it, or above it when room is short. */
export function WithAside({ aside, children }: { aside: ReactNode; children: ReactNode }) {
  // The aside comes first in the markup, which puts it on top in the narrow column; the reversed
  // row then moves it to the right. The main column is a container of its own, so its rows go by
  // the width that the aside leaves them.
  return (
    <div className="flex min-h-full @4xl:flex-row-reverse flex-col">
      <aside className="grid @4xl:w-79 shrink-0 @2xl:@max-4xl:grid-cols-2 content-start gap-x-7 border-hairline @4xl:border-l @4xl:pl-6 *:border-hairline *:border-b *:pt-1 *:pb-4 @4xl:*:last:border-b-0 *:only:col-span-full">
        {aside}
      </aside>
      <div className="@container min-w-0 flex-1 @4xl:pr-6">{children}</div>
    </div>
  );
}

/**
 * Class names are written out in full because Tailwind finds them by scanning the source; pieced
 * together, they would get no styles. With wideFirst, two cards share the row 2 to 1.
 */
const COLUMNS = {
  one: '',
  halves: '@2xl:grid-cols-2',
  thirds: '@2xl:grid-cols-3',
  wideFirst: '@3xl:grid-cols-3 @3xl:*:first:col-span-2',
} as const;

/**
 * Cards stand in one column until the container is wide enough for the chosen split. The last row
 * drops its hairline, which works only if the rows are siblings.
 */
export function CardRow({
  columns = 'one',
  children,
}: {
  columns?: keyof typeof COLUMNS;
  children: ReactNode;
}) {
  return (
    <div
      className={cn(
        'grid grid-cols-1 gap-x-7 gap-y-3 border-hairline border-b pt-1 pb-4 last:border-b-0',
        COLUMNS[columns],
      )}
    >
      {children}
    </div>
  );
}

/**
 * The className goes to the inner KpiRow, not to the box with the hairline, which stays even on a
 * last row.
 */
export function TileRow({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <div className="border-hairline border-b py-4">
      <KpiRow className={className}>{children}</KpiRow>
    </div>
  );
}

/** Small figures side by side, with a hairline between neighbours. */
export function MiniRow({ children }: { children: ReactNode }) {
  // Each child adds a column of equal width, and nothing wraps, so this suits only a few short
  // figures.
  return (
    <div className="grid auto-cols-fr grid-flow-col divide-x divide-hairline py-1.5 *:px-1">
      {children}
    </div>
  );
}

interface CardContentProps<Data> {
  data: Data | undefined;
  children: (data: Data) => ReactNode;
}

/** What a card shows of its data. Until they are there, it keeps their place. */
export function CardContent<Data>({ data, children }: CardContentProps<Data>) {
  const { t } = useTranslation();
  // Only undefined counts as not there yet; null, 0 or an empty list goes to children, which has
  // to handle it.
  if (data !== undefined) return children(data);
  return (
    <div
      role="status"
      aria-label={t('common.loading')}
      className="animate-pulse space-y-2 *:h-4 *:rounded-inner *:bg-surface-2"
    >
      <div />
      <div className="w-3/4" />
      <div className="w-1/2" />
    </div>
  );
}

/** Shown in a card that has nothing to list. */
export const CardNote = ({ children }: { children: ReactNode }) => (
  <EmptyNote className="py-1">{children}</EmptyNote>
);

/**
 * The hover background reaches 8px past the content on both sides, hence the extra 16px of width,
 * while the padding keeps the text in line with its surroundings.
 */
export function RowButton({
  onClick,
  className,
  children,
}: {
  onClick: () => void;
  className?: string;
  children: ReactNode;
}) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={cn(
        '-mx-2 flex min-h-7 w-[calc(100%+16px)] items-center gap-3 rounded-control px-2 text-left hover:bg-surface-2',
        className,
      )}
    >
      {children}
    </button>
  );
}

/** Fills its row and ends in an ellipsis. */
export function CutText({ text, className }: { text: string; className?: string }) {
  // In a flex row, min-w-0 lets the span shrink below the width of its text; the title still gives
  // the whole of it.
  return (
    <span title={text} className={cn('block min-w-0 flex-1 truncate', className)}>
      {text}
    </span>
  );
}

/**
 * A caller may override the type, which comes before the spread, but not the look, which comes
 * after it.
 */
export function LinkButton(props: Omit<ComponentPropsWithRef<'button'>, 'className'>) {
  return (
    <button
      type="button"
      {...props}
      className="rounded-inner py-0.5 text-2xs text-foreground-muted hover:text-foreground"
    />
  );
}
