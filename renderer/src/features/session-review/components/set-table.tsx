/*
 * Renders a list of sets as a table whose columns depend on which data the caller says is present.
 * SetTable filters one static column list by the flags in its columns prop and uses the result for
 * both header and body, so the two cannot get out of step. Each column brings its own cell
 * component, which receives just the set and fetches translations, wording or the time zone
 * itself. A set with a video or notes can get a second row beneath its first.
 */
import type { SessionDetailSet } from '@shared/activity/activity-detail';
import { Fragment, type ReactNode, use } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { ClientZoneContext } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { NO_VALUE } from '@/lib/format';
import { useSetWords } from '../hooks/use-set-words';
import {
  actualSide,
  deltaSide,
  deltaTone,
  formatClock,
  formatDelta,
  formatDerivedLoad,
  formatRest,
  hasSecondaryRow,
  plannedSide,
  type SetColumns,
  setFlags,
  trimNum,
} from '../lib/session-detail-format';

interface SetProps {
  set: SessionDetailSet;
}

function SetNumber({ set }: SetProps) {
  const { t } = useTranslation();
  return (
    <>
      {set.set_number}
      {setFlags(set).map((flag) => (
        <abbr
          key={flag}
          title={t(`clients.sessionDetail.flag.${flag}`)}
          className={cn(
            'ml-1.5 font-semibold text-2xs no-underline',
            flag === 'failure' && 'text-accent-ink',
          )}
        >
          {t(`clients.sessionDetail.flagShort.${flag}`)}
        </abbr>
      ))}
    </>
  );
}

function Prescribed({ set }: SetProps) {
  // The hook sits in the argument list but still runs on each render, so the hook order stays
  // fixed.
  return plannedSide(set, useSetWords());
}

function Actual({ set }: SetProps) {
  const { t } = useTranslation();
  const words = useSetWords();
  const load = formatDerivedLoad(set, words);
  // Chosen even when there is no derived load, but shown only inside the span that load guards.
  // Any basis other than 'lower_bound' falls to knownHint.
  const hint = set.load_basis === 'lower_bound' ? 'lowerBoundHint' : 'knownHint';
  return (
    <>
      <span className="font-medium text-foreground">{actualSide(set, words)}</span>
      {load && (
        <span title={t(`clients.sessionDetail.load.${hint}`)} className="ml-1.5 text-2xs">
          {load}
        </span>
      )}
    </>
  );
}

function Delta({ set }: SetProps) {
  const { t } = useTranslation();
  // The side decides the colour and the tooltip, while the text comes from formatDelta. NO_VALUE
  // stands in when that gives null or undefined.
  const side = deltaSide(set);
  return (
    <span
      title={side === 'exact' ? t('clients.sessionDetail.asPrescribed') : undefined}
      className={deltaTone(side)}
    >
      {formatDelta(set, useSetWords()) ?? NO_VALUE}
    </span>
  );
}

function Rest({ set }: SetProps) {
  const { t } = useTranslation();
  // A missing planned rest has two effects: the tooltip switches to the derived wording, and the
  // part after the slash disappears.
  const planned = formatRest(set.planned_rest_seconds);
  return (
    <span
      title={
        planned
          ? t('clients.sessionDetail.restPlannedTitle', { planned })
          : t('clients.sessionDetail.restDerivedTitle')
      }
    >
      <span className="text-foreground">{formatRest(set.derived_rest_seconds) ?? NO_VALUE}</span>
      {planned && ` / ${planned}`}
    </span>
  );
}

interface Column {
  /**
   * Also serves as the React key and as the last part of the header's translation key, so a new
   * name needs a text under clients.sessionDetail.col.
   */
  name: 'set' | 'prescribed' | 'actual' | 'delta' | 'rpe' | 'tempo' | 'rest' | 'time';
  /** Percent. Fixed, so that the tables of one session line up. */
  width: number;
  /**
   * The flag that must be truthy for the column to appear. Without it the column is permanent, as
   * with set and actual.
   */
  needs?: keyof SetColumns;
  Cell: (props: SetProps) => ReactNode;
}

/**
 * Array order is the order on screen. With all eight columns the widths add up to 100: 6 + 16 + 19
 * + 14 + 10 + 13 + 14 + 8. The table keeps its full width when a column is hidden, so the others
 * then take more than their stated share.
 */
const COLUMNS: readonly Column[] = [
  { name: 'set', width: 6, Cell: SetNumber },
  { name: 'prescribed', width: 16, needs: 'planned', Cell: Prescribed },
  { name: 'actual', width: 19, Cell: Actual },
  { name: 'delta', width: 14, needs: 'delta', Cell: Delta },
  {
    name: 'rpe',
    width: 10,
    needs: 'rpe',
    // A missing value becomes an empty array, which flatMap drops. Texts 8 and 9 read as "8 → 9",
    // a single one stands without an arrow, and none gives an empty string that || turns into
    // NO_VALUE.
    Cell: ({ set }) =>
      [set.planned_rpe, set.actual_rpe].flatMap((rpe) => trimNum(rpe) ?? []).join(' → ') ||
      NO_VALUE,
  },
  { name: 'tempo', width: 13, needs: 'tempo', Cell: ({ set }) => set.planned_tempo || NO_VALUE },
  { name: 'rest', width: 14, needs: 'rest', Cell: Rest },
  {
    name: 'time',
    width: 8,
    needs: 'clock',
    // SetTable mounts Cell as a component instead of calling it, which is what allows this arrow
    // function to read a context.
    Cell: ({ set }) => formatClock(set.completed_at, use(ClientZoneContext)) ?? NO_VALUE,
  },
];

const CELL = 'whitespace-nowrap pl-2 text-right first:pl-0 first:text-left';

interface SetTableProps {
  sets: readonly SessionDetailSet[];
  columns: SetColumns;
  /**
   * Undefined leaves the video button visible but disabled.
   */
  onOpenVideo: ((mediaId: string, set: SessionDetailSet) => void) | undefined;
}

export function SetTable({ sets, columns, onOpenVideo }: SetTableProps) {
  const { t } = useTranslation();
  // Two columns have no needs, so at least two remain. The second row relies on that: its colSpan
  // is shown.length - 1, which is 7 with all columns and never less than 1.
  const shown = COLUMNS.filter(({ needs }) => !needs || columns[needs]);
  return (
    <div className="overflow-x-auto">
      <table className="figures w-full text-foreground-muted">
        <thead>
          <tr className="h-6 border-hairline border-b text-2xs text-foreground-subtle uppercase tracking-[0.04em]">
            {shown.map(({ name, width }) => (
              <th
                key={name}
                scope="col"
                style={{ width: `${width}%` }}
                className={cn(CELL, 'font-medium')}
              >
                {t(`clients.sessionDetail.col.${name}`)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {sets.map((set) => (
            <Fragment key={set.id}>
              <tr className={cn('h-7', set.status === 'skipped' && 'line-through opacity-60')}>
                {shown.map(({ name, Cell }) => (
                  <td key={name} className={CELL}>
                    <Cell set={set} />
                  </td>
                ))}
              </tr>
              {hasSecondaryRow(set) && (
                <tr>
                  <td />
                  <td colSpan={shown.length - 1} className="max-w-0 pl-2">
                    <SetSecondary set={set} onOpenVideo={onOpenVideo} />
                  </td>
                </tr>
              )}
            </Fragment>
          ))}
        </tbody>
      </table>
    </div>
  );
}

/**
 * Button and note are decided separately, each left out when its value is missing. The note is cut
 * to one line, so its title holds the full text. That cut depends on max-w-0 on the surrounding
 * cell; without it a long note would widen the table.
 */
function SetSecondary({ set, onOpenVideo }: SetProps & Pick<SetTableProps, 'onOpenVideo'>) {
  const { t } = useTranslation();
  const { video_media_id: mediaId, notes } = set;
  return (
    <div className="flex h-6 items-center gap-3 text-2xs">
      {mediaId && (
        <button
          type="button"
          disabled={!onOpenVideo}
          onClick={() => onOpenVideo?.(mediaId, set)}
          className="flex shrink-0 items-center gap-1 rounded-inner enabled:text-foreground enabled:hover:underline"
        >
          <UIcon name="play" size={12} />
          {t('clients.sessionDetail.video')}
        </button>
      )}
      {notes && (
        <i title={notes} className="truncate pr-0.5">
          {notes}
        </i>
      )}
    </div>
  );
}
