/*
 * Draws the presets as one radio group, split by scope into labelled sets. Each chip reports a
 * click to the parent, which holds the active id and passes it back, so nothing about the choice
 * is stored here. Chips outside the system scope also carry a delete button.
 */
import type { AnalyticsPreset } from '@shared/analytics/analytics-jobs';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { presetLabel } from '@/lib/labels/preset-label';

/**
 * The order here is the order on the page. The scope is matched against the preset, while the name
 * picks the translated heading, so "trainer" presets stand under "personal". A preset is drawn
 * only if its scope is listed.
 */
const GROUPS = [
  { scope: 'system', name: 'system', icon: 'shield-tick' },
  { scope: 'company', name: 'company', icon: 'building' },
  { scope: 'trainer', name: 'personal', icon: 'user' },
] as const;

interface PresetSelectorProps {
  presets: readonly AnalyticsPreset[];
  activePresetId: string | null;
  /**
   * Not called while a submission is under way.
   */
  onSelect: (preset: AnalyticsPreset) => void;
  onDelete: (presetId: string) => void;
  submitting: boolean;
}

function PresetChip({
  preset,
  activePresetId,
  onSelect,
  onDelete,
  submitting,
}: Omit<PresetSelectorProps, 'presets'> & { preset: AnalyticsPreset }) {
  const { t } = useTranslation();
  const name = presetLabel(preset);
  const type = t(`analytics.explorer.type.${preset.type}`);
  // Decides two things that belong together: whether the delete button is there, and the extra
  // padding on the right that keeps the name from running under it.
  const isDeletable = preset.scope !== 'system';
  // The delete button stands beside the chip, since HTML allows no button inside another. It is
  // hidden by opacity alone, so the keyboard can still reach it, and focus within the group makes
  // it visible. The state set in aria-checked and aria-disabled also drives the styling, so
  // changing these attributes changes the look.
  return (
    <div className="group relative">
      {/* biome-ignore lint/a11y/useSemanticElements: with native radios the arrow keys would start jobs */}
      <button
        type="button"
        role="radio"
        aria-checked={preset.id === activePresetId}
        aria-label={t('analytics.explorer.presetTypeAria', { name, type })}
        // Not `disabled`, which would take the keyboard focus away on every run.
        aria-disabled={submitting}
        title={name}
        onClick={() => !submitting && onSelect(preset)}
        className={cn(
          'rounded-control border border-hairline px-3 py-1 text-left hover:bg-surface-2',
          'aria-checked:border-accent aria-checked:bg-accent-surface aria-disabled:opacity-50',
          isDeletable && 'pr-9',
        )}
      >
        <span className="block max-w-40 truncate font-medium">{name}</span>
        <span className="block text-2xs text-foreground-muted">{type}</span>
      </button>
      {isDeletable && (
        <span className="absolute top-2.5 right-1.5 opacity-0 group-focus-within:opacity-100 group-hover:opacity-100">
          <DeleteButton
            label={t('analytics.explorer.deletePreset')}
            aria-label={t('analytics.explorer.deletePresetAria', { name })}
            message={t('analytics.explorer.deletePresetQuestion', { name })}
            onDelete={() => onDelete(preset.id)}
          />
        </span>
      )}
    </div>
  );
}

/**
 * All props but the list go on to each chip unchanged.
 */
export function PresetSelector({ presets, ...chip }: PresetSelectorProps) {
  const { t } = useTranslation();
  return (
    <div
      role="radiogroup"
      aria-label={t('analytics.explorer.presetsAria')}
      className="flex flex-col gap-3"
    >
      {GROUPS.map(({ scope, name, icon }) => {
        // Filtering keeps the order of the incoming list within a scope. An empty scope gets no
        // fieldset, so no lone heading appears.
        const own = presets.filter((preset) => preset.scope === scope);
        return (
          own.length > 0 && (
            <fieldset key={scope} className="min-w-0">
              <legend className="mb-1 flex items-center gap-1.5 text-2xs text-foreground-subtle">
                <UIcon name={icon} size={12} />
                {t(`analytics.explorer.presetGroups.${name}`)}
              </legend>
              <div className="flex flex-wrap gap-2">
                {own.map((preset) => (
                  <PresetChip key={preset.id} preset={preset} {...chip} />
                ))}
              </div>
            </fieldset>
          )
        );
      })}
    </div>
  );
}
