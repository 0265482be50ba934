/*
 * Shows the parts that frame a page: headers, paging, cards, warnings and loading states.
 * PageParts holds the layout and fixed sample data, while the paging and the metric picker are
 * components of their own because they need state. A click there renders only that part again, not
 * the whole sheet.
 */
import { useState } from 'react';
import { Button } from '@/components/ui/button';
import { Card, Mini } from '@/components/ui/card';
import { DuplicateWarning } from '@/components/ui/duplicate-warning';
import { LoadingState } from '@/components/ui/loading-state';
import { MetricKeyCombobox } from '@/components/ui/metric-key-combobox';
import { PageHeader } from '@/components/ui/page-header';
import { PageNavigation } from '@/components/ui/page-navigation';
import { PanelHeader } from '@/components/ui/panel-header';
import { Specimen } from '../specimen';

/**
 * The sample figures are written out and have to agree: in the card, 3.5 against 3.1 is a change
 * of 0.4, or 13%. The duplicate warning gets a finished result with a single match, so no search
 * runs, and its two handlers do nothing.
 */
export function PageParts() {
  return (
    <>
      <div className="col-span-2 flex flex-col gap-7">
        <Specimen name="PageHeader, default">
          <PageHeader
            icon="users"
            title="Members"
            subtitle="12 people, 2 invitations open"
            actions={
              <>
                <Button variant="secondary">Export</Button>
                <Button>Invite</Button>
              </>
            }
          />
        </Specimen>
        <Specimen name="PageHeader, compact and embedded">
          <PageHeader
            variant="compact"
            embedded
            title="Supplement plan"
            actions={
              <Button variant="secondary" size="sm">
                Add item
              </Button>
            }
          />
        </Specimen>
        <Specimen name="PanelHeader · PageNavigation">
          <Invitations />
        </Specimen>
        <Specimen name="DuplicateWarning">
          <DuplicateWarning
            entityLabel="Clients"
            result={{
              hasPotentialDuplicates: true,
              matches: [
                { entity: 1, similarity: 0.94, matchedField: 'name', matchedValue: 'Hanna Pohl' },
              ],
            }}
            onSelect={() => {}}
            onDismiss={() => {}}
          />
        </Specimen>
      </div>
      <Specimen name="Card · Mini">
        <Card title="Goals" icon="flag" count={2}>
          <div className="grid grid-cols-3 gap-2">
            <Mini label="On track" value={9} />
            <Mini label="At risk" value={2} warn />
            <Mini
              label="Per week"
              value="3.5"
              comparison={{
                current: 3.5,
                previous: 3.1,
                change: 0.4,
                changePercent: 13,
                direction: 'improving',
              }}
            />
          </div>
        </Card>
      </Specimen>
      <div className="flex flex-col gap-7">
        <Specimen name="MetricKeyCombobox">
          <Metric />
        </Specimen>
        <Specimen name="LoadingState">
          <LoadingState />
          <div className="h-40">
            <LoadingState icon="chart-bar" message="Reading 40 clients" />
          </div>
        </Specimen>
      </div>
    </>
  );
}

/**
 * Starts on the second page, so that both the previous and the next button are enabled at first.
 */
function Invitations() {
  const [pageIndex, setPageIndex] = useState(1);
  // Pages count from 0. With 205 rows at 50 a page there are five, the last with 5 rows, so the
  // highest index is 4. The limit in canNext is written by hand: changing total or pageSize means
  // changing it too, along with the count in the header.
  const paging = {
    pageIndex,
    setPageIndex,
    pageSize: 50,
    total: 205,
    isFetching: false,
    canPrevious: pageIndex > 0,
    canNext: pageIndex < 4,
  };
  return (
    <PanelHeader title="Invitations" count={205} actions={<PageNavigation paging={paging} />} />
  );
}

/**
 * Keeps the chosen key, so a pick in the list stays visible; the state begins with the key for
 * steps.
 */
function Metric() {
  const [metric, setMetric] = useState('health.steps');
  return <MetricKeyCombobox aria-label="Metric" value={metric} onChange={setMetric} />;
}
