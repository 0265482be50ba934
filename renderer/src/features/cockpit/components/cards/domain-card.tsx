import type { ReactNode } from 'react';
import { ErrorState, UIcon } from '@/components/ui';
import { FigureTable, type FigureTableProps } from '@/components/ui/figure-table';
import { LoadingState } from '@/components/ui/loading-state';
import type { ClientPanelId } from '@/lib/client-panels';
import type { ReadState } from '@/lib/query/read-state';
import type { IconName } from '@/styles/icon-names';
import type { DataSufficiency } from '../../lib/domain-summary';
import type { OpenPanel } from '../../lib/open-panel';
import { Note } from '../figures';
import { PanelLinks } from '../panel-links';

/** What the grid gives every card, and the card passes to its frame. */
export interface DomainFrameProps {
  windowCaption: string | undefined;
  /** Why the period has no days, if it has none: a card can't say that nothing was done in it. */
  noDays?: string | undefined;
  /** Until all of a card's queries succeed it shows no rate: a gap would look like the client's. */
  read: ReadState;
  onOpenPanel: OpenPanel;
}

export interface DomainCardProps extends DomainFrameProps {
  icon: IconName;
  title: string;
  visual: ReactNode;
  sufficiency?: { state: DataSufficiency; label: string } | undefined;
  caveat?: string | undefined;
  /** The table behind the visual. */
  children: ReactNode;
  links: readonly ClientPanelId[];
}

export function DomainCard(props: DomainCardProps) {
  const { icon, title, windowCaption, links, onOpenPanel } = props;
  return (
    <section aria-label={title} className="flex min-w-0 flex-col gap-3">
      <header className="flex items-center gap-2">
        <UIcon name={icon} size={14} className="text-foreground-muted" />
        <h3 className="flex-1 font-semibold">{title}</h3>
        <span className="figures text-2xs text-foreground-subtle">{windowCaption}</span>
      </header>
      <DomainCardBody {...props} />
      <PanelLinks panels={links} onOpenPanel={onOpenPanel} />
    </section>
  );
}

function DomainCardBody(props: DomainCardProps) {
  const { read, noDays, visual, sufficiency, caveat, children } = props;
  if (read.error) return <ErrorState variant="compact" error={read.error} onRetry={read.refetch} />;
  if (read.isLoading) return <LoadingState className="min-h-60" />;
  if (noDays) return <Note>{noDays}</Note>;
  return (
    <>
      {visual}
      {/* Where there is nothing at all, nothing is missing for a rate. */}
      {sufficiency && sufficiency.state.have > 0 && !sufficiency.state.sufficient && (
        <p className="flex items-center gap-1.5 text-2xs text-warning-ink">
          <UIcon name="flag" size={12} />
          {sufficiency.label}
        </p>
      )}
      {caveat && <Note>{caveat}</Note>}
      {children}
    </>
  );
}

export const DomainTable = <Row,>(props: FigureTableProps<Row>) => (
  <FigureTable {...props} maxHeightClass="max-h-64" />
);

/** A gauge at the left, and what explains it beside it. */
export const GaugeBand = ({ gauge, children }: { gauge: ReactNode; children: ReactNode }) => (
  <div className="flex items-center gap-6">
    <div className="flex w-28 shrink-0 justify-center">{gauge}</div>
    <div className="min-w-0 flex-1 space-y-1">{children}</div>
  </div>
);
