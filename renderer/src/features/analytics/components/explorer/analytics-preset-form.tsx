import type { AnalyticsPreset } from '@shared/analytics/analytics-jobs';
import { MAX_ANALYSIS_METRICS } from '@shared/analytics/job-results';
import { type FormEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, UIcon } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { Segments } from '@/components/ui/segments';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { friendlyError } from '@/lib/friendly-error';
import { useAuthStore } from '@/stores/auth-store';
import { useCreatePreset } from '../../hooks/use-analytics-jobs';
import { Muted } from '../parts';
import { MetricPicker } from './metric-picker';

const TYPE_OPTIONS = [
  ['correlation', 'chart-line'],
  ['trend', 'chart-line'],
  ['dashboard', 'chart-bar'],
] as const;
const RANGE_OPTIONS = [7, 14, 30, 60, 90, 180];

interface Draft {
  readonly type: AnalyticsPreset['type'];
  readonly name: string;
  readonly description: string;
  readonly metricKeys: string[];
  readonly rangeDays: number;
  readonly isShared: boolean;
}

const EMPTY: Draft = {
  type: 'correlation',
  name: '',
  description: '',
  metricKeys: [],
  rangeDays: 90,
  isShared: false,
};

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
  const mayShare = useAuthStore(({ role }) => role === 'owner' || role === 'manager');
  const create = useCreatePreset();
  const [draft, setDraft] = useState(EMPTY);
  const [wasSubmitted, setSubmitted] = useState(false);
  const change = (fields: Partial<Draft>) => setDraft({ ...draft, ...fields });
  const { type, metricKeys, rangeDays } = draft;
  const name = draft.name.trim();
  const problem = metricsProblem(draft);

  const problemText =
    problem && t(`analytics.presetForm.${problem}`, { max: MAX_ANALYSIS_METRICS });
  const saving = useRef<Promise<unknown> | null>(null);

  async function save(): Promise<void> {
    setSubmitted(true);
    const refusal = name ? problemText : t('analytics.presetForm.needsName');
    if (refusal) throw new Error(refusal);
    const scope = draft.isShared ? 'company' : 'trainer';
    const description = draft.description.trim() || undefined;
    // Closing the tab right after Save joins that request instead of creating a second preset.
    saving.current ??= create
      .mutateAsync({ scope, type, name, description, config: { metricKeys, rangeDays } })
      .finally(() => {
        saving.current = null;
      });
    await saving.current;
    onClose();
  }

  const hasInput = Boolean(name || draft.description.trim() || metricKeys.length);
  useWindowCloseSave(() => hasInput, save, {
    getDraft: () => [name, draft.description, ...metricKeys].join('\n'),
    discard() {
      onClose();
      return true;
    },
  });

  function submit(event: FormEvent): void {
    event.preventDefault();
    // The form shows what went wrong.
    save().catch(() => {});
  }

  return (
    <form
      aria-label={t('analytics.explorer.createPreset')}
      onSubmit={submit}
      className="flex max-w-160 flex-col gap-4"
    >
      <div className="flex flex-wrap items-center gap-3">
        <Segments
          aria-label={t('analytics.presetForm.type')}
          value={type}
          onChange={(next) => change({ type: next })}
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
        <Input
          autoFocus
          label={t('analytics.presetForm.name')}
          value={draft.name}
          error={wasSubmitted && !name ? t('analytics.presetForm.needsName') : undefined}
          onChange={({ target }) => change({ name: target.value })}
        />
        <Input
          label={t('analytics.presetForm.description')}
          value={draft.description}
          onChange={({ target }) => change({ description: target.value })}
        />
      </div>
      <MetricPicker
        clientId={clientId}
        value={metricKeys}
        onChange={(next) => change({ metricKeys: next })}
      />
      <div className="flex">
        <Segments
          aria-label={t('analytics.presetForm.range')}
          value={String(rangeDays)}
          onChange={(days) => change({ rangeDays: Number(days) })}
          options={RANGE_OPTIONS.map((count) => ({
            value: String(count),
            label: t('analytics.explorer.daysCount', { count }),
          }))}
        />
      </div>
      {mayShare && (
        <Checkbox
          label={t('analytics.presetForm.share')}
          checked={draft.isShared}
          onChange={({ target }) => change({ isShared: target.checked })}
        />
      )}
      <p role="alert" className="text-danger-ink empty:hidden">
        {(wasSubmitted && problemText) || (create.error && friendlyError(create.error))}
      </p>
      <FormButtons isSaving={create.isPending} onCancel={onClose} />
    </form>
  );
}
