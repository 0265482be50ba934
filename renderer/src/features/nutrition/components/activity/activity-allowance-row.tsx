/*
 * Lets staff choose whether recorded activity is credited to a calorie target and at which
 * percentage, and previews the outcome. A value passes through three layers: the stored one from
 * the props, the one being saved, and the text being typed, with the later layer winning. Mode
 * changes save at once, while the percentage is saved on blur, on Enter or when the window closes.
 * The preview is calculated from the same merged value, so it follows the typing before anything
 * is saved.
 */
import {
  type ActivityAllowance,
  ALLOWANCE_ADD_ACTIVE,
  ALLOWANCE_OFF,
  activityMacroGrams,
  normalizeAllowanceMode,
  normalizeAllowancePercent,
  PREVIEW_ACTIVITY_KCAL,
  resolveActivityAllowance,
} from '@shared/nutrition/activity-allowance';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { showErrorToast } from '@/lib/feedback';
import { formatNumber } from '@/lib/format';
import { MACRO_LETTERS } from '../../lib/nutrients';

interface ActivityAllowanceRowProps {
  /**
   * Mode and percentage arrive unchecked and are normalized before use.
   */
  mode: unknown;
  percent: unknown;
  /**
   * Null when there is no base target; the preview then shows the credit alone.
   */
  baseCalories: number | null;
  /** Kilocalories of a recorded day. */
  activityEnergy: number | null;
  disabled: boolean;
  onSave: (allowance: ActivityAllowance) => Promise<unknown>;
}

export function ActivityAllowanceRow({
  mode,
  percent,
  baseCalories,
  activityEnergy,
  disabled,
  onSave,
}: ActivityAllowanceRowProps) {
  const { t } = useTranslation();
  const stored = {
    mode: normalizeAllowanceMode(mode),
    percent: normalizeAllowancePercent(percent),
  };
  const [typed, setTyped] = useState<string | null>(null);
  // While a save runs the next one builds on it, or a quick second change would undo the first.
  const [saving, setSaving] = useState<ActivityAllowance | null>(null);
  const current = saving ?? stored;
  // The preview and the next save use the normalized number, while the field keeps the raw text so
  // that typing isn't rewritten midway. A mode change also starts from this value and so takes a
  // typed percentage along.
  const shown = typed ? { ...current, percent: normalizeAllowancePercent(typed) } : current;

  async function save(next: ActivityAllowance): Promise<void> {
    setTyped(null);
    // Leaving the field after Enter ends here, because `current` is by then the allowance being
    // saved.
    if (next.mode === current.mode && next.percent === current.percent) return;
    setSaving(next);
    // A slow first save must not clear a newer one: if A finishes while B is pending, `latest` is
    // B and stays. After a failure the toast appears and the row falls back to the stored value.
    await onSave(next)
      .catch(showErrorToast)
      .finally(() => setSaving((latest) => (latest === next ? null : latest)));
  }
  // A tab that is closed by keyboard takes the field away without leaving it.
  useWindowCloseSave(
    () => typed !== null,
    () => save(shown),
  );

  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
      <Segments<ActivityAllowance['mode']>
        aria-label={t('nutrition.activityAllowance.title')}
        disabled={disabled}
        options={([ALLOWANCE_OFF, ALLOWANCE_ADD_ACTIVE] as const).map((value) => ({
          value,
          label: t(`nutrition.activityAllowance.mode.${value}`),
        }))}
        value={shown.mode}
        onChange={(next) => save({ ...shown, mode: next })}
      />
      <div className="w-18">
        <Input
          type="number"
          min={0}
          max={100}
          unit="%"
          aria-label={t('nutrition.activityAllowance.percent')}
          disabled={disabled}
          value={typed ?? shown.percent}
          onChange={({ target }) => setTyped(target.value)}
          onBlur={() => save(shown)}
          onKeyDown={({ key }) => key === 'Enter' && save(shown)}
          className="figures h-7 pr-7 text-right"
        />
      </div>
      <Preview allowance={shown} baseCalories={baseCalories} recorded={activityEnergy} />
    </div>
  );
}

function Preview({
  allowance,
  baseCalories,
  recorded,
}: {
  allowance: ActivityAllowance;
  baseCalories: number | null;
  recorded: number | null;
}) {
  const { t } = useTranslation();
  // Only null brings in the example figure; a recorded 0 is kept as 0.
  const active = recorded ?? PREVIEW_ACTIVITY_KCAL;
  const { credit, target } = resolveActivityAllowance(allowance, baseCalories, active);
  const share = { percent: allowance.percent, active: formatNumber(active) };
  // The base is worked back from the result so that the printed sum adds up: a target of 6200 with
  // a credit of 200 shows 6000 as its base.
  const formula =
    target === null
      ? t('nutrition.activityAllowance.creditOnly', { ...share, credit: formatNumber(credit) })
      : t('nutrition.activityAllowance.formula', {
          ...share,
          base: formatNumber(target - credit),
          target: formatNumber(target),
        });
  // These are the grams for the credit alone, hence the plus sign before each.
  const grams = activityMacroGrams(credit);
  const example = recorded === null ? `${t('nutrition.activityAllowance.example')}: ` : '';
  return (
    <p className="figures text-2xs text-foreground-muted">
      {allowance.mode === ALLOWANCE_OFF
        ? t('nutrition.activityAllowance.unchanged')
        : [
            example + formula,
            ...MACRO_LETTERS.map(([key, letter]) => `${letter} +${grams[key]}g`),
          ].join(' · ')}
    </p>
  );
}
