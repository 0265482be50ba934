/*
 * Collects a new analytics preset in a draft form and creates it on the server. The type, metrics,
 * period and sharing controls patch the draft through form.change, while name and description are
 * bound with form.field. On submit the draft is checked against the limits for its analysis type
 * and then sent through the create mutation. Success closes the form; a failed request leaves it
 * open, with the error shown above the buttons.
 */
import type { AnalyticsPreset } from '@shared/analytics/analytics-jobs';
import { MAX_ANALYSIS_METRICS } from '@shared/analytics/job-results';
import { isManagementRole } from '@shared/sdk/staff-roles';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, UIcon } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { Segments } from '@/components/ui/segments';
import { useDraftForm } from '@/hooks/use-draft-form';
import { friendlyError } from '@/lib/friendly-error';
import { useAuthStore } from '@/stores/auth-store';
import { useCreatePreset } from '../../hooks/use-analytics-jobs';
import { Muted } from '../parts';
import { MetricPicker } from './metric-picker';

/**
 * Each value is both the type sent to the server and the last part of the keys for its caption and
 * description.
 */
const TYPE_OPTIONS = [
  ['correlation', 'chart-line'],
  ['trend', 'chart-line'],
  ['dashboard', 'chart-bar'],
] as const;
/**
 * Periods in days. Segments works with strings, so 90 is offered as '90' and turned back with
 * Number when chosen.
 */
const RANGE_OPTIONS = [7, 14, 30, 60, 90, 180];

interface Draft {
  readonly type: AnalyticsPreset['type'];
  readonly name: string;
  readonly description: string;
  readonly metricKeys: string[];
  readonly rangeDays: number;
  readonly isShared: boolean;
}

/**
 * Its rangeDays has to be one of RANGE_OPTIONS, or the period switch would start with no matching
 * option. The empty name and metric list do not pass validation, so both must be filled in first.
 */
const EMPTY: Draft = {
  type: 'correlation',
  name: '',
  description: '',
  metricKeys: [],
  rangeDays: 90,
  isShared: false,
};

/**
 * Returns the last part of a text key under analytics.presetForm, or null if the number of metrics
 * fits. The upper limit is tested first and holds for each type. One metric is enough for a trend,
 * but a correlation or dashboard with one gives needsTwoMetrics, since a correlation takes a pair.
 */
function metricsProblem({ type, metricKeys: { length } }: Draft) {
  if (length > MAX_ANALYSIS_METRICS) return 'tooManyMetrics';
  if (type === 'trend') return length < 1 ? 'needsMetric' : null;
  return length < 2 ? 'needsTwoMetrics' : null;
}

export function AnalyticsPresetForm({
  clientId,
  onClose,
}: {
  clientId: string;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  // Decides only whether the sharing checkbox is shown. Without it, isShared keeps its initial
  // false and the scope becomes 'trainer'.
  const mayShare = useAuthStore(({ role }) => isManagementRole(role));
  const create = useCreatePreset();
  const form = useDraftForm({
    initial: EMPTY,
    validate(draft) {
      const problem = metricsProblem(draft);
      // Each field gets either a message or false. A name of blanks only is trimmed to nothing and
      // so counts as missing.
      return {
        name: !draft.name.trim() && t('analytics.presetForm.needsName'),
        metricKeys:
          problem !== null && t(`analytics.presetForm.${problem}`, { max: MAX_ANALYSIS_METRICS }),
      };
    },
    async save({ type, name, description, metricKeys, rangeDays, isShared }) {
      // Awaited so that a rejection skips onClose and the draft is kept. A description that is
      // blank after trimming is sent as undefined, not as an empty string.
      await create.mutateAsync({
        scope: isShared ? 'company' : 'trainer',
        type,
        name: name.trim(),
        description: description.trim() || undefined,
        config: { metricKeys, rangeDays },
      });
      onClose();
    },
    discard: onClose,
  });
  const { type, metricKeys, rangeDays, isShared } = form.values;

  return (
    <form
      aria-label={t('analytics.explorer.createPreset')}
      noValidate
      onSubmit={form.onSubmit}
      className="flex max-w-160 flex-col gap-4"
    >
      <div className="flex flex-wrap items-center gap-3">
        <Segments
          aria-label={t('analytics.presetForm.type')}
          value={type}
          onChange={(next) => form.change({ type: next })}
          options={TYPE_OPTIONS.map(([value, icon]) => ({
            value,
            label: (
              <span className="flex items-center gap-1.5">
                <UIcon name={icon} size={14} />
                {t(`analytics.explorer.type.${value}`)}
              </span>
            ),
          }))}
        />
        <Muted>{t(`analytics.presetForm.typeDescription.${type}`)}</Muted>
      </div>
      <div className="grid grid-cols-2 gap-4">
        <Input autoFocus label={t('common.name')} {...form.field('name')} />
        <Input label={t('analytics.presetForm.description')} {...form.field('description')} />
      </div>
      <MetricPicker clientId={clientId} metricKeys={metricKeys} onChange={form.change} />
      <div className="flex">
        <Segments
          aria-label={t('common.period')}
          value={String(rangeDays)}
          onChange={(days) => form.change({ rangeDays: Number(days) })}
          options={RANGE_OPTIONS.map((count) => ({
            value: String(count),
            label: t('analytics.explorer.daysCount', { count }),
          }))}
        />
      </div>
      {mayShare && (
        <Checkbox
          label={t('analytics.presetForm.share')}
          checked={isShared}
          onChange={({ target }) => form.change({ isShared: target.checked })}
        />
      )}
      <p role="alert" className="text-danger-ink empty:hidden">
        {form.errorOf('metricKeys') || (create.error && friendlyError(create.error))}
      </p>
      <FormButtons isSaving={form.isSaving} onCancel={onClose} />
    </form>
  );
}
