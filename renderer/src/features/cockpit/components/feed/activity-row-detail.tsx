/*
 * Shows what lies behind an opened feed row, by one of three ways. A check-in with a stored
 * response becomes a button to its answers; a row for which detailArgsOf gives arguments loads its
 * detail; any other row lists the readable fields of its own payload. A loaded detail is drawn
 * according to its kind, and the kind 'none' falls back to the payload as well. Apart from the
 * session review, the details end in DetailLines, which also covers the empty case.
 */
import type { ActivityDetail, ActivityDetailArgs, Dose } from '@shared/activity/activity-detail';
import type { ActivityFeedRow } from '@shared/activity/activity-feed';
import { formatHoursMinutesSeconds } from '@shared/text/clock-text';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Badge, Button } from '@/components/ui';
import { formatPortionSize } from '@/features/nutrition/lib/diary-entries';
import { SessionReview } from '@/features/session-review/components/session-review';
import { openSurveyResponses } from '@/features/surveys/lib/survey-tabs';
import { useClientTimezone } from '@/hooks/use-client-day';
import { enumLabel } from '@/lib/enum-label';
import {
  calendarDatePart,
  formatDate,
  formatDateTime,
  formatDistanceMeters,
  formatMetricValue,
  NO_VALUE,
} from '@/lib/format';
import { goalCategoryLabel } from '@/lib/goal-category';
import { columnWords } from '@/lib/labels/column-words';
import { useQuery } from '@/lib/query/view-query';
import { activityDetailQuery } from '../../hooks/use-client-activity';
import { useMetricCaptions } from '../../hooks/use-metric-captions';
import { detailArgsOf, readableFields } from '../../lib/feed-groups';

export function ActivityRowDetail({ row, clientId }: { row: ActivityFeedRow; clientId: string }) {
  const { t } = useTranslation();
  const args = detailArgsOf(row, clientId);
  // Only a completed check-in has these two fields. The empty object for other types leaves both
  // undefined, so one condition covers every row.
  const { survey_id: id, survey_response_id: responseId } =
    row.type === 'survey_completed' ? row.payload : {};
  // If either id is missing, the row is treated like any other instead of offering a button
  // without a target.
  if (id && responseId)
    return (
      <Button
        variant="secondary"
        size="sm"
        onClick={() => openSurveyResponses({ id, name: row.title }, clientId, responseId)}
      >
        {t('surveys.row.viewResponses')}
      </Button>
    );
  return args ? <LoadedDetail row={row} args={args} /> : <PayloadReadout row={row} />;
}

/**
 * The meaning of args.key depends on the kind: it is the session's id for a workout and the
 * metric's key for a body metric.
 */
function LoadedDetail({ row, args }: { row: ActivityFeedRow; args: ActivityDetailArgs }) {
  const { language } = useTranslation().i18n;
  const read = useQuery(activityDetailQuery(args));
  const timezone = useClientTimezone(args.clientUserId);
  const metricOf = useMetricCaptions();
  // Runs only on a loaded detail; ReadView calls it with the data of the read.
  const show = (detail: ActivityDetail) => {
    switch (detail.kind) {
      case 'workout_session': {
        // The records come from the feed row, not from the loaded detail, and only a workout row
        // has them. In the map built from them a later record of the same exercise replaces an
        // earlier one, so each exercise shows at most one kind.
        const records = row.type === 'workout_session' ? row.payload.prs : [];
        return (
          <SessionReview
            {...detail}
            sessionId={args.key}
            clientUserId={args.clientUserId}
            prByExercise={
              new Map(records.map((record) => [record.session_exercise_id, record.kind]))
            }
          />
        );
      }
      case 'nutrition_meal':
        return (
          <DetailLines
            lines={detail.items.map(({ id, food_name, portion_size, calories }) => ({
              id,
              name: food_name,
              facts: formatPortionSize(portion_size),
              end: formatMetricValue(calories, 'kcal', 0, NO_VALUE, undefined, language),
            }))}
          />
        );
      case 'supplement_day':
        return <DoseLines doses={detail.doses} />;
      // The position in the history serves as id here. The time is written in the client's time
      // zone, not in that of the person looking.
      case 'body_metric':
        return (
          <DetailLines
            lines={detail.history.map(({ measured_at, value_number, value }, index) => ({
              id: `${index}`,
              name: formatDateTime(measured_at, NO_VALUE, timezone),
              facts: metricOf(args.key).format(value_number, 1, value),
            }))}
          />
        );
      // There is nothing further to load, so the row's own payload is shown as if no detail had
      // been asked for.
      case 'none':
        return <PayloadReadout row={row} />;
    }
  };
  return <ReadView read={read}>{show}</ReadView>;
}

function DoseLines({ doses }: { doses: readonly Dose[] }) {
  const { t } = useTranslation();
  // The status is put in lower case because the doseStatus labels have lower-case keys. An on_time
  // of null means that nothing is known about punctuality and gives no badge, whereas false gives
  // the warning; a plain truth test would mix up the two.
  const lines = doses.map(({ id, name, status, on_time, scheduled_time }) => ({
    id,
    name,
    facts: (
      <>
        {enumLabel(t, 'doseStatus', status.toLowerCase())}
        {on_time !== null && (
          <Badge variant={on_time ? 'success' : 'warning'} className="ml-2">
            {t(on_time ? 'clients.cockpit.onTime' : 'clients.cockpit.notOnTime')}
          </Badge>
        )}
      </>
    ),
    end: scheduled_time,
  }));
  return <DetailLines lines={lines} />;
}

/** Columns whose values have labels of their own. */
const FIELD_ENUMS: Readonly<Record<string, string>> = {
  status: 'habitStatus',
  category: 'noteCategory',
  intent: 'phaseIntent',
};

/** Under these, the recorded quantities carry their unit in the value. */
const QUANTITY_NAMES: Readonly<Record<string, string>> = {
  duration_s: 'duration',
  distance_m: 'distance',
};

/**
 * Writes each readable field as a line, with a label by field name and a value by the rules in
 * write.
 */
function PayloadReadout({ row }: { row: ActivityFeedRow }) {
  const { t, i18n } = useTranslation();
  const metricOf = useMetricCaptions();
  // Takes the unit out of the payload, so that it does not get a line of its own but goes with the
  // numbers. The null before the spread is the default for payloads without a unit: { value: 80,
  // unit: 'kg' } leaves value as the one field and 'kg' as its unit, while { value: 80 } gives
  // null.
  const { unit, ...payload } = { unit: null, ...row.payload };
  // The order of the tests matters. Duration and distance must come before the general number
  // case, which would write them with the payload's unit, and dates before the labels, which would
  // treat them as enum values.
  const write = (name: string, value: string | number | boolean) => {
    if (typeof value === 'boolean') return t(value ? 'common.yes' : 'common.no');
    if (name === 'duration_s') return formatHoursMinutesSeconds(Number(value));
    if (name === 'distance_m') return formatDistanceMeters(Number(value), 'metric', i18n.language);
    // The row's title already names the activity in readable form, so the raw value is not shown.
    if (name === 'activity_type') return row.title;
    if (typeof value === 'number') return metricOf('', unit).format(value);
    if (calendarDatePart(value)) return formatDate(value);
    // The field category has two meanings: on a client note it is a note category, found through
    // FIELD_ENUMS, and on other rows it is a goal category with labels of its own.
    return name === 'category' && row.type !== 'client_note'
      ? goalCategoryLabel(value, i18n.language)
      : enumLabel(t, FIELD_ENUMS[name] ?? '', value);
  };
  return (
    <DetailLines
      lines={readableFields(payload).map(([name, value]) => ({
        id: name,
        name: QUANTITY_NAMES[name]
          ? enumLabel(t, 'metricField', QUANTITY_NAMES[name])
          : columnWords.label(t, name),
        facts: write(name, value),
      }))}
    />
  );
}

/**
 * One line of a detail, whichever kind it comes from; the id has to be unique within its list, as
 * it is the React key.
 */
interface DetailLine {
  id: string;
  name: string;
  facts: ReactNode;
  /**
   * Shown at the right edge. Null, undefined or an empty text leaves the cell out, as for a dose
   * without a scheduled time.
   */
  end?: string | null;
}

/** In the columns of the row above. */
function DetailLines({ lines }: { lines: readonly DetailLine[] }) {
  const { t } = useTranslation();
  // Handles the empty case for every caller: a meal without items, a day without doses or a
  // payload with no readable field gets this sentence and not an empty list.
  if (lines.length === 0) {
    return <p className="text-2xs text-foreground-subtle">{t('clients.cockpit.noDetail')}</p>;
  }
  return (
    <dl className="text-2xs">
      {lines.map(({ id, name, facts, end }) => (
        <div key={id} className="flex h-6 items-center gap-3">
          <dt title={name} className="w-43 shrink-0 truncate">
            {name}
          </dt>
          <dd className="flex-1 truncate text-foreground-muted">{facts}</dd>
          {end && <dd className="figures text-foreground-muted">{end}</dd>}
        </div>
      ))}
    </dl>
  );
}
