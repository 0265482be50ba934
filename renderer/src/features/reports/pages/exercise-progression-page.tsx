/*
 * Shows training activity across the portfolio: session totals, sessions per client over 30 days,
 * a ranking by recent PRs and a grid of exercises. It starts from a shorter client read and
 * fetches the complete one only when the reader first expands the list; from then on the fuller
 * list feeds the chips, bars and ranking alike. The tiles keep using the first read. Expansion and
 * chosen clients are state of the page component, which passes them down with callbacks, so the
 * components below it hold no choices themselves.
 */
import { currentClientsFirst, LEADERS } from '@shared/analytics/fewer-clients';
import type { ClientSummary } from '@shared/analytics/portfolio-metrics';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import {
  CardNote,
  CardRow,
  CutText,
  LinkButton,
  ReportPage,
  RowButton,
  TileRow,
} from '@/components/report/report-layout';
import { Card } from '@/components/ui/card';
import { ErrorState } from '@/components/ui/error-state';
import { FilterChip } from '@/components/ui/filter-chips';
import { KpiTile } from '@/components/ui/kpi-tile';
import { LoadingState } from '@/components/ui/loading-state';
import { ProgressBar } from '@/components/ui/progress-bar';
import {
  usePortfolioExercises,
  usePortfolioMetrics,
} from '@/features/analytics/hooks/use-portfolio-metrics';
import { openClient } from '@/features/dashboards/lib/open-client';
import {
  ANALYTICS_ERROR_TITLE_KEY,
  clientLabel,
  clientsOf,
} from '@/features/dashboards/lib/portfolio';
import { useExerciseNameLookup } from '@/features/exercises/hooks/use-exercise-name-lookup';
import { useShownRows } from '@/hooks/use-shown-rows';
import { rankBy, shareOf } from '@/lib/figures';
import { formatPercent } from '@/lib/format';
import { toggled } from '@/lib/toggled';
import { useAuthStore } from '@/stores/auth-store';
import { ExerciseGrid } from '../components/exercise-grid';

const PREFIX = 'analytics.exerciseProgression';
/**
 * Used for the collapsed chips, for the bars when nobody is chosen and for the count of hidden
 * clients. These must agree, or "show more" would announce a wrong number.
 */
const FEW_CLIENTS = 6;
/**
 * The number of sessions in 30 days that fills a bar: 15 sessions fill half of it. Bars share this
 * fixed scale, so their lengths stay comparable whichever clients are chosen.
 */
const FULL_BAR_SESSIONS = 30;
/** A company may have thousands. */
const CHIPS_AT_ONCE = 100;

export function ExerciseProgressionPage() {
  const { t } = useTranslation();
  const { userId, companyId } = useAuthStore();
  const portfolio = usePortfolioMetrics(userId, companyId, { clients: 'leaders' });
  // Undefined until it is asked for. Everybody stays current after that, since those chosen do too.
  const [showsAll, setShowsAll] = useState<boolean>();
  // Three states matter: undefined before the first click, true when expanded, false when
  // collapsed again. Testing against undefined rather than for truth keeps the full read enabled
  // after collapsing, so a chosen client from beyond the first six can still be found.
  const enabled = showsAll !== undefined;
  const everybody = usePortfolioMetrics(userId, companyId, {}, { enabled });
  const exercises = usePortfolioExercises(userId, companyId);
  // In the reader's language, as on every other screen.
  const nameOf = useExerciseNameLookup(exercises.data?.map(({ exerciseId }) => exerciseId) ?? []);
  // Holds ids, not client objects, so a choice survives the switch from the shorter list to the
  // full one and picks up refreshed figures. Empty means no choice, not an empty chart.
  const [selectedIds, setSelectedIds] = useState<readonly string[]>([]);
  // The error of the full read is left out on purpose of scope: it concerns only the expanded list
  // and is reported inside the card by ReadView, with the rest of the page intact.
  const error = portfolio.error ?? exercises.error;
  const retry = () => Promise.all([portfolio.refetch(), exercises.refetch()]);
  // An error takes over the page only while one of the two reads has no data. If a later refresh
  // fails with both still held, the page goes on showing the earlier figures.
  if (error && !(portfolio.data && exercises.data))
    return (
      <ErrorState
        title={t(ANALYTICS_ERROR_TITLE_KEY)}
        error={error}
        onRetry={retry}
        className="h-full justify-center"
      />
    );
  if (!portfolio.data || !exercises.data) return <LoadingState icon="chart-bar" />;

  // Until the full read has data, the shorter list stands in, so expanding doesn't blank the chips
  // or the bars. Ordering comes before every slice because it decides which six clients are shown
  // at first.
  const clients = currentClientsFirst(clientsOf(everybody.data ?? portfolio.data));
  const { workouts } = portfolio.data.performance;
  // With 40 clients in total, hidden is 34 while collapsed and 0 when expanded. It is based on the
  // portfolio total, not on the list at hand, which may be the shorter one. The ReadView with a
  // null body adds only the state of the full read; its data already arrives through clients.
  // Chosen clients are looked up in the whole list, so one whose chip is folded away keeps its
  // bar. The ranking ignores the choice.
  return (
    <ReportPage title={t(`${PREFIX}.title`)} subtitle={t(`${PREFIX}.subtitle`)}>
      <TileRow>
        <KpiTile label={t(`${PREFIX}.summary.totalSessions`)} value={workouts.totalSessions} />
        <KpiTile label={t(`${PREFIX}.summary.sessions30d`)} value={workouts.totalSessions30d} />
        <KpiTile
          label={t(`${PREFIX}.summary.avgAdherence`)}
          value={formatPercent(workouts.avgAdherenceRate)}
        />
        <KpiTile
          label={t(`${PREFIX}.summary.prs30d`)}
          title={t('analytics.portfolio.kpi.prs30dHint')}
          value={workouts.totalPRsLast30d}
        />
      </TileRow>
      <CardRow columns="wideFirst">
        <Card icon="chart-bar" title={t(`${PREFIX}.workoutSessions30d`)}>
          {clients.length > 0 && (
            <ClientSelector
              clients={showsAll ? clients : clients.slice(0, FEW_CLIENTS)}
              hidden={showsAll ? 0 : portfolio.data.overview.totalClients - FEW_CLIENTS}
              onShowAll={setShowsAll}
              selectedIds={selectedIds}
              onToggle={(id) => setSelectedIds(toggled(selectedIds, id))}
            />
          )}
          {showsAll && <ReadView read={everybody}>{() => null}</ReadView>}
          <VolumeOverview
            clients={
              selectedIds.length > 0
                ? clients.filter(({ id }) => selectedIds.includes(id))
                : clients.slice(0, FEW_CLIENTS)
            }
          />
        </Card>
        <PRLeaderboard clients={clients} />
      </CardRow>
      <ExerciseGrid exercises={exercises.data} nameOf={nameOf} />
    </ReportPage>
  );
}

interface ClientsProps {
  clients: readonly ClientSummary[];
}

interface SelectorProps extends ClientsProps {
  /** How many clients there are beside the listed ones. */
  hidden: number;
  /**
   * Receives the state wanted next, not the current one.
   */
  onShowAll: (showsAll: boolean) => void;
  selectedIds: readonly string[];
  onToggle: (id: string) => void;
}

function ClientSelector({ clients, hidden, onShowAll, selectedIds, onToggle }: SelectorProps) {
  const { t } = useTranslation();
  const { shown, endRef } = useShownRows(clients, CHIPS_AT_ONCE);
  // Beyond 100 clients the chips move into a scrolling box whose last element carries endRef, the
  // end marker for useShownRows. Shorter lists use "contents", which removes the box from the
  // layout so that the chips wrap in line with the label and the link.
  const isLong = clients.length > CHIPS_AT_ONCE;
  // The link depends on hidden: above 0 it offers more and asks for true, otherwise it offers less
  // and asks for false. With 4 clients hidden is 4 - 6 = -2 and the list is no longer than six, so
  // there is no link at all.
  return (
    <div className="mb-2 flex flex-wrap items-center gap-1">
      <span className="text-2xs text-foreground-subtle">{t(`${PREFIX}.clientsLabel`)}</span>
      <div
        className={isLong ? '-m-1 flex max-h-40 flex-wrap gap-1 overflow-y-auto p-1' : 'contents'}
      >
        {shown.map((client) => (
          <FilterChip
            key={client.id}
            pressed={selectedIds.includes(client.id)}
            onClick={() => onToggle(client.id)}
          >
            {clientLabel(client)}
          </FilterChip>
        ))}
        {isLong && <div ref={endRef} className="h-px w-full" />}
      </div>
      {(hidden > 0 || clients.length > FEW_CLIENTS) && (
        <LinkButton aria-expanded={hidden <= 0} onClick={() => onShowAll(hidden > 0)}>
          {hidden > 0 ? t(`${PREFIX}.showMore`, { n: hidden }) : t(`${PREFIX}.showLess`)}
        </LinkButton>
      )}
    </div>
  );
}

/**
 * Draws the clients in the order given, without sorting or cutting; the caller has already applied
 * the choice or the limit of six. The fixed first and last columns keep the bars aligned, although
 * each row is a grid of its own.
 */
function VolumeOverview({ clients }: ClientsProps) {
  const { t } = useTranslation();
  if (clients.length === 0) return <CardNote>{t(`${PREFIX}.noClients`)}</CardNote>;
  return clients.map((client) => (
    <div key={client.id} className="grid h-7 grid-cols-[160px_1fr_96px] items-center gap-3">
      <CutText text={clientLabel(client)} />
      <ProgressBar
        percent={shareOf(client.quickStats.workouts30d, FULL_BAR_SESSIONS)}
        aria-label={clientLabel(client)}
      />
      <span className="figures text-right text-foreground-muted">
        {t(`${PREFIX}.sessionsCount`, { count: client.quickStats.workouts30d })}
      </span>
    </div>
  ));
}

function PRLeaderboard({ clients }: ClientsProps) {
  const { t } = useTranslation();
  // Clients without a recent PR are removed before ranking, so they can't fill up the places when
  // there are few holders, and the note appears when nobody is left.
  const holders = clients.filter(({ quickStats }) => quickStats.prs30d > 0);
  // The number is the position after ranking, so equal counts still get successive places: 5, 5
  // and 3 PRs are numbered 1, 2 and 3.
  return (
    <Card icon="trophy" title={t(`${PREFIX}.prLeaderboard`)}>
      {holders.length === 0 && <CardNote>{t(`${PREFIX}.noPrs`)}</CardNote>}
      {rankBy(holders, (client) => client.quickStats.prs30d)
        .slice(0, LEADERS)
        .map((client, index) => (
          <RowButton key={client.id} onClick={() => openClient(client.id, clientLabel(client))}>
            <span className="figures text-foreground-subtle">{index + 1}</span>
            <CutText text={clientLabel(client)} />
            <span className="figures text-foreground-muted">
              {t('analytics.portfolio.prsCount', { count: client.quickStats.prs30d })}
            </span>
          </RowButton>
        ))}
    </Card>
  );
}
