/*
 * Shows which planned activities a client has fulfilled, followed by the recordings that match
 * none of them. The panel finds the client's contract, reads the planned activities with it, and
 * treats both reads as one for loading, errors and retry. EntryRow and RecordingRow then show the
 * single lines, with times in the client's time zone instead of the viewer's.
 */
import type {
  PlannedActivityEntry,
  UnmatchedActivityRecording,
} from '@shared/activity/planned-activities';
import { joinFacts } from '@shared/text/join-facts';
import { activityTypeLabel, catalogLanguage } from '@shared/training/activity-catalogue';
import { isSteadyState } from '@shared/training/activity-entry';
import { useTranslation } from 'react-i18next';
import { Badge, EmptyState, ErrorState, Spinner, UIcon } from '@/components/ui';
import { usePlannedActivities } from '@/features/cockpit/hooks/use-client-activity';
import type { PanelProps } from '@/features/contribution';
import { useClientContractId } from '@/hooks/use-client-contract-id';
import { useClientTimezone } from '@/hooks/use-client-day';
import { formatShortMonthDate } from '@/lib/format';
import { combineReads } from '@/lib/query/read-state';
import { recordingFacts } from '../lib/session-format';

export function ClientActivitiesPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const contract = useClientContractId(clientId);
  // Depends on the line before: it is given the contract id found there, which may not be known
  // during the first renders.
  const planned = usePlannedActivities(clientId, contract.contractId);
  const timezone = useClientTimezone(clientId);
  // Joins both reads, so that a failure to find the contract is shown as an error. Looking at
  // `planned` alone could make it appear as if nothing were planned.
  const { error, isLoading, refetch } = combineReads(contract, planned);
  // Loading is checked before the error, so the spinner takes precedence while a read is running.
  if (isLoading) return <Spinner size="sm" />;
  if (error)
    return (
      <ErrorState
        title={t('workouts.clientActivities.loadFailed')}
        error={error}
        onRetry={refetch}
      />
    );
  // The defaults apply when there is no data: empty lists, and a consent of 'unknown', which leads
  // to the notice for unknown consent and not to the one for withheld.
  const { entries = [], unmatchedRecordings = [], consent = 'unknown' } = planned.data ?? {};
  // An entry counts as done as soon as it has a fulfilment of whatever kind. With three entries,
  // two of them fulfilled, the line gets done 2 and total 3; unmatched recordings don't enter into
  // it.
  const done = entries.filter((entry) => entry.fulfilment).length;
  // Nothing reaches the mirror that the client doesn't share.
  const isShared =
    consent === 'granted' ||
    unmatchedRecordings.length > 0 ||
    entries.some(({ fulfilment }) => fulfilment && fulfilment.kind !== 'ticked');
  // The lock notice depends on isShared, not on the consent alone. Consent 'withheld' with one
  // unmatched recording shows no notice, because the recording proves the sharing. If the entries
  // were merely ticked off, the notice stays, as a tick needs no recording.
  return (
    <div className="max-w-rows space-y-3">
      <p className="text-foreground-muted">
        {t('workouts.clientActivities.fulfilledCount', { done, total: entries.length })}
      </p>
      {!isShared && (
        <p className="flex items-center gap-2 text-foreground-muted">
          <UIcon name="lock" size={14} />
          {t(
            `workouts.clientActivities.${consent === 'withheld' ? 'consentWithheld' : 'consentUnknown'}`,
          )}
        </p>
      )}
      <h4 className="font-semibold">{t('workouts.clientActivities.plannedHeading')}</h4>
      {entries.length === 0 ? (
        <EmptyState
          icon="run"
          title={t('workouts.clientActivities.noPlanned')}
          description={t('workouts.clientActivities.noPlannedDesc')}
        />
      ) : (
        <ul>
          {entries.map((entry) => (
            <EntryRow key={entry.entryId} entry={entry} timezone={timezone} />
          ))}
        </ul>
      )}
      {unmatchedRecordings.length > 0 && (
        <section>
          <h4 className="font-semibold">{t('workouts.clientActivities.unassignedHeading')}</h4>
          <p className="text-2xs text-foreground-subtle">
            {t('workouts.clientActivities.unassignedHint')}
          </p>
          <ul>
            {unmatchedRecordings.map((recording) => (
              <RecordingRow key={recording.recordingId} recording={recording} timezone={timezone} />
            ))}
          </ul>
        </section>
      )}
    </div>
  );
}

/** Of the client, whose days they are. */
type InZone = Readonly<{ timezone: string | undefined }>;

/**
 * Shows one planned activity, with a second line of facts if it was fulfilled. The badge names the
 * kind of fulfilment, so each kind needs a text of its own under
 * workouts.clientActivities.fulfilment.
 */
function EntryRow({ entry, timezone }: InZone & { entry: PlannedActivityEntry }) {
  const { t, i18n } = useTranslation();
  const { fulfilment, activityType, rowCount } = entry;
  // Used for both the planned and the recorded type, so the two are named in the same language and
  // can be compared by the reader.
  const label = (type: string | null) => activityTypeLabel(type, catalogLanguage(i18n.language));
  // The recorded type is mentioned just where it differs from the plan: a planned run that was
  // recorded as a ride gets the remark, a run recorded as a run doesn't. Facts that don't apply
  // are passed to joinFacts as empty values.
  return (
    <li className="flex items-center gap-3 py-1.5">
      <UIcon name="run" size={16} />
      <div className="min-w-0 flex-1 text-foreground-muted">
        <p className="truncate">
          <span className="mr-2 font-medium text-foreground">{label(activityType)}</span>
          {isSteadyState(rowCount)
            ? t('workouts.activity.steadyState')
            : t('workouts.activity.intervalCount', { count: rowCount })}
        </p>
        <p className="text-2xs">
          {joinFacts(
            entry.planName,
            entry.workoutName,
            entry.day && formatShortMonthDate(entry.day),
          )}
        </p>
        {fulfilment && (
          <p className="text-2xs">
            {joinFacts(
              recordingFacts(fulfilment.occurredAt, fulfilment, i18n.language, timezone),
              fulfilment.activityType &&
                fulfilment.activityType !== activityType &&
                t('workouts.clientActivities.recordedAs', { type: label(fulfilment.activityType) }),
              fulfilment.linkedToSession && t('workouts.clientActivities.linkedToSession'),
            )}
          </p>
        )}
      </div>
      <Badge variant={fulfilment ? 'success' : 'muted'}>
        {fulfilment
          ? t(`workouts.clientActivities.fulfilment.${fulfilment.kind}`)
          : t('workouts.clientActivities.open')}
      </Badge>
    </li>
  );
}

/**
 * Shows a recording that fulfils no planned entry. The badge still tells apart one that is linked
 * to a session from one that is assigned to nothing.
 */
function RecordingRow({ recording, timezone }: InZone & { recording: UnmatchedActivityRecording }) {
  const { t, i18n } = useTranslation();
  // `||` instead of `??` makes an empty label fall back to the text for an unknown type, too, so
  // the row keeps a heading.
  const type =
    activityTypeLabel(recording.activityType, catalogLanguage(i18n.language)) ||
    t('workouts.clientActivities.unknownType');
  // A title of nothing but spaces becomes an empty string and counts as missing below.
  const title = recording.title?.trim();
  // With a title, the type moves to the second line: 'Long run' above, the label for running
  // below. Without one the type itself is the heading and is left out of the facts, so that it
  // doesn't appear twice.
  return (
    <li className="flex items-center gap-3 py-1.5">
      <UIcon name={recording.sourceType === 'manual' ? 'run' : 'watch'} size={16} />
      <div className="min-w-0 flex-1">
        <p className="break-words font-medium">{title || type}</p>
        <p className="text-2xs text-foreground-muted">
          {joinFacts(
            title && type,
            recordingFacts(recording.startedAt, recording, i18n.language, timezone),
          )}
        </p>
      </div>
      <Badge variant="muted">
        {t(`workouts.clientActivities.${recording.linkedToSession ? 'sessionOnly' : 'unassigned'}`)}
      </Badge>
    </li>
  );
}
