/*
 * Shows a client's workout sessions with a search, paging and an inline editor for the exception
 * of a session's day. The panel first obtains the contract id, which `History` needs for the
 * toolbar, the editor and the swap log. In `History` the search text, the number of rows shown and
 * the open row together decide how much is read and which rows are drawn. Results go through
 * `ReadView` to `list`, which filters them and draws each with `row`.
 */
import { containsText } from '@shared/text/contains-text';
import type { SessionListItem } from '@shared/training/session-views';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, SearchInput } from '@/components/ui';
import { WithWorkspaceContract } from '@/components/with-workspace-contract';
import type { PanelProps } from '@/features/contribution';
import { DayOverridePanel } from '@/features/day-overrides/components/day-override-panel';
import { FeatureOverrideToolbar } from '@/features/day-overrides/components/feature-override-toolbar';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import { useDraftGuard } from '@/features/day-overrides/hooks/use-draft-guard';
import { useClientTimezone } from '@/hooks/use-client-day';
import { workoutSessionTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { ExerciseSwapLogPanel } from '../components/exercise-swap-log-panel';
import { SessionRow } from '../components/session-row';
import { useSessionHistory } from '../hooks/use-session-history';
import { overrideDateKey } from '../lib/session-format';

/**
 * Both the first page and the step of “Show more”: 20 rows, then 40, then 60. A new search does
 * not reset the number reached.
 */
const PAGE_SIZE = 20;

export function ClientWorkoutSessionsPanel({ clientId }: PanelProps) {
  return (
    <WithWorkspaceContract clientId={clientId}>
      {({ id }) => <History clientId={clientId} contractId={id} />}
    </WithWorkspaceContract>
  );
}

function History({ clientId, contractId }: { clientId: string; contractId: string }) {
  const { t } = useTranslation();
  const overrides = useDayOverrides({ userId: clientId });
  const timezone = useClientTimezone(clientId);
  const guard = useDraftGuard();
  const [search, setSearch] = useState('');
  const [shown, setShown] = useState(PAGE_SIZE);
  // One id, so at most one editor is open. An id rather than a position, because searching and
  // paging move rows.
  const [openId, setOpenId] = useState<string | null>(null);
  // Spaces alone are no search: they neither ask for the whole history nor select the “no matches”
  // text.
  const isSearching = search.trim() !== '';
  // One more than is shown tells whether there are more. The edited row may be any old one.
  const needsAll = isSearching || openId !== null;
  // With 20 shown this asks for 21. If 21 come back, `found.length > shown` holds and the button
  // appears; with exactly 20 it does not.
  const history = useSessionHistory(clientId, needsAll ? undefined : shown + 1);
  // The row that is being edited stays, or a search would drop its draft.
  const matches = ({ id, displayName }: SessionListItem) =>
    id === openId || containsText(search, displayName);

  // Called as a plain function. As a component declared in here it would be a new type on each
  // render, and React would remount the editor and lose its draft. Toggling goes through
  // `guard.leave`, so the guard decides when `openId` changes.
  function row(session: SessionListItem) {
    // The same key finds the exception and is handed to the editor, so both mean the same day.
    // Sessions that fall on one day share its exception.
    const date = overrideDateKey(session, timezone);
    const override = overrides.lookup('workout', date);
    const expanded = session.id === openId;
    return (
      <li key={session.id}>
        <SessionRow
          session={session}
          timezone={timezone}
          override={override}
          expanded={expanded}
          onOpen={(id, name) => openTab(workoutSessionTab(id, clientId, name))}
          onOverride={() => guard.leave(() => setOpenId(expanded ? null : session.id))}
        />
        {expanded && (
          <DayOverridePanel
            date={date}
            feature="workout"
            clientContractId={contractId}
            existingOverrideId={override?.id}
            initial={override}
            readBlocked={overrides.isLoading || overrides.error !== null}
            draftControlRef={guard.control}
            onClose={() => setOpenId(null)}
          />
        )}
      </li>
    );
  }

  function list(sessions: readonly SessionListItem[]) {
    // Filtered before paging, so `shown` counts matches and not sessions read.
    const found = sessions.filter(matches);
    if (found.length === 0)
      return (
        <EmptyState
          icon="history"
          title={t(`workouts.sessionsPanel.${isSearching ? 'noMatches' : 'noSessions'}`)}
          description={!isSearching && t('workouts.sessionsPanel.noSessionsHint')}
        />
      );
    // The open row is drawn even past the limit. Opened during a search, it may be at index 34
    // once the search is cleared: rows 0 to 19 and row 34 are then drawn.
    return (
      <>
        <ul>{found.filter(({ id }, index) => index < shown || id === openId).map(row)}</ul>
        {found.length > shown && (
          <Button variant="ghost" size="sm" onClick={() => setShown(shown + PAGE_SIZE)}>
            {t('workouts.sessionsPanel.showMore')}
          </Button>
        )}
      </>
    );
  }

  return (
    <div className="@container max-w-rows space-y-3">
      <FeatureOverrideToolbar feature="workout" clientContractId={contractId}>
        <SearchInput
          className="max-w-80"
          value={search}
          onChange={setSearch}
          placeholder={t('workouts.sessionsPanel.search')}
        />
      </FeatureOverrideToolbar>
      <ReadView read={history}>{list}</ReadView>
      <ExerciseSwapLogPanel clientContractId={contractId} userId={clientId} />
      {guard.dialog}
    </div>
  );
}
