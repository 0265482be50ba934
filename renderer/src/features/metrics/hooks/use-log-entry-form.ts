/*
 * Runs the form in which a trainer enters one measurement for a client. The chosen metric is
 * looked up among those open to typing, and an empty `key` means that none is usable; validation
 * and the place of the error both follow from that. Saving creates the entry in stored units and
 * in the client's time zone, and success or discarding closes the form.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { dailyAggFor, metricIsMeasured } from '@shared/metrics/catalogue';
import { isBooleanMetric } from '@shared/metrics/keys';
import { measuredAtFor, typedValueBounds, typedValueProblem } from '@shared/metrics/typed-entry';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useClientDay } from '@/hooks/use-client-day';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEntityCreate } from '@/hooks/use-entity';
import { useTypedUnits } from '@/hooks/use-unit-system';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { metricStepFor, unitScale } from '@/lib/format';
import { metricNeedsHealthConsent } from '../lib/metric-settings';
import { useHealthConsent } from './use-health-consent';
import { useLoggableMetrics } from './use-loggable-metrics';
import type { ClientMetric } from './use-progress-metadata';

export interface LogRequest {
  readonly metricId: string;
}

export interface LogEntryFormOptions {
  readonly clientId: string;
  readonly metrics: readonly ClientMetric[];
  /** A new request changes the metric and keeps what was typed. */
  readonly request: LogRequest;
  readonly onClose: () => void;
}

/** The draft of one measurement, and the metric that it belongs to. */
export function useLogEntryForm({ clientId, metrics, request, onClose }: LogEntryFormOptions) {
  const { t } = useTranslation();
  const { today, timezone } = useClientDay(clientId);
  const { loggable, fromDevices } = useLoggableMetrics(clientId, metrics);
  const create = useEntityCreate('metricEntries', { onSuccess: onClose });
  // Apart from the draft: a choice alone is nothing to save when the tab closes.
  const [choice, setChoice] = useState({ request, metricId: request.metricId });
  // A choice holds only for the request under which it was made, compared by object identity. A
  // new request therefore wins at once, without an effect, and the draft stays untouched. The
  // caller must keep the same object between renders, or each render would undo the user's choice.
  const { metricId } = choice.request === request ? choice : request;
  // Undefined while the permissions are loading, and again once a device closes the metric.
  const metric = loggable.find(({ definition }) => definition.id === metricId)?.definition;
  const key = metric?.metric_key ?? '';
  // A device that delivers a metric closes it, also while somebody types its value.
  const closed = fromDevices.find(({ definition }) => definition.id === metricId);
  const closedHint = closed && t('clients.progress.closedByDevice', { metric: closed.name });
  const isBoolean = isBooleanMetric(key);
  const { withdrawn } = useHealthConsent(clientId).state;
  const unit = unitScale(metric?.unit, useTypedUnits());

  // Returns the message to show, or false when the value can stay.
  function valueProblem(text: string): string | false {
    // That a device closed the metric explains more than a plea to choose one, so it goes first.
    if (!key) return closedHint ?? t('clients.progress.form.needsMetric');
    // A yes or no comes from `answer`, which starts at 'yes', so the empty text is no problem
    // here.
    if (isBoolean) return false;
    const problem = typedValueProblem(key, text);
    return problem !== null && t(`clients.progress.form.${problem}`, { ...typedValueBounds(key) });
  }

  const form = useDraftForm({
    initial: { value: '', answer: 'yes', day: today, notes: '' },
    // Today is the client's day, not the trainer's, and is itself allowed. The check for a whole
    // day comes first, so that only a complete date is compared with it.
    validate: ({ value, day }) => ({
      value: valueProblem(value),
      day: (!isWholeDay(day) || day > today) && t('clients.progress.form.needsDay'),
    }),
    // A boolean metric fills `value_boolean` and leaves the number null; the others do the
    // reverse. Notes of blanks alone trim to '', and spreading that adds no field.
    async save({ value, answer, day, notes }) {
      // Null has to bypass `toStored`, which converts a typed number from the displayed unit.
      const typed = isBoolean ? null : finiteOrNull(value);
      return create.mutateAsync({
        user_id: clientId,
        metric_id: metricId,
        metric_key: key,
        value_number: typed === null ? null : unit.toStored(typed),
        value_boolean: isBoolean ? answer === 'yes' : null,
        measured_at: measuredAtFor(day, key, timezone),
        source_type: 'trainer',
        ...(notes.trim() && { notes: notes.trim() }),
      });
    },
    discard: onClose,
  });

  // Validation has one `value` error for two controls. Without a key it belongs to the metric
  // picker, otherwise to the value field.
  const problem = form.errorOf('value');
  return {
    form,
    metricError: key ? undefined : problem,
    valueError: key ? problem : undefined,
    loggable,
    metric,
    closedHint,
    // Tied to the present request, so that the next one overrides it.
    chooseMetric: (id: string) => setChoice({ request, metricId: id }),
    isBoolean,
    /** What the client has logged, and will log that day, stays. */
    addsUp: dailyAggFor(key) === 'sum' && !metricIsMeasured(key),
    unitLabel: unit.label,
    step: metricStepFor(key, metric?.unit),
    today,
    /** The client has withdrawn the consent that its values need. */
    isHidden: Boolean(metric && metricNeedsHealthConsent(metric) && withdrawn.has(metric.category)),
  };
}
