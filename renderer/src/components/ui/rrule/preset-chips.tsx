import { useTranslation } from 'react-i18next';
import { buildRRuleString, matchPreset, PRESETS, type RRuleState } from '@/lib/rrule/rrule-utils';
import { EditorSection } from './editor-section';
import { applyPreset } from './rule-edits';
import { ToggleChip } from './toggle-chip';

interface PresetChipsProps {
  /** Null while nothing recurs. */
  rule: RRuleState | null;
  required: boolean;
  onChange: (rule: RRuleState | null) => void;
}

export function PresetChips({ rule, required, onChange }: PresetChipsProps) {
  const { t } = useTranslation();
  // A series that ends keeps the rhythm of its preset.
  const active = rule && matchPreset(buildRRuleString({ ...rule, endType: 'never' }));
  return (
    <EditorSection title={t('rrule.presets')}>
      <div className="flex flex-wrap gap-1">
        {PRESETS.map((preset) => (
          <ToggleChip
            key={preset.id}
            selected={preset.id === active}
            // "Monthly" also names the first Tuesday of a month, which pressing it must not take away.
            onClick={() => onChange(preset.id === active ? rule : applyPreset(rule, preset))}
          >
            {t(`rrule.preset.${preset.id}`)}
          </ToggleChip>
        ))}
        {!required && (
          <ToggleChip selected={!rule} onClick={() => onChange(null)}>
            {t('rrule.none')}
          </ToggleChip>
        )}
      </div>
    </EditorSection>
  );
}
