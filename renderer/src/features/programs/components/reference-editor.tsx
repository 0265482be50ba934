/*
 * Edits the list of references in a programme source: their name, unit and example value. It keeps
 * no state of its own, so an edit builds a new source from the one it was given and passes it up
 * through onChange. A reference can't be removed while the source still uses it.
 */
import { isOneOf } from '@shared/core/guards';
import {
  STUDIO_REFERENCE_UNITS,
  type StudioReference,
  type StudioSource,
} from '@shared/programs/studio-source';
import { useTranslation } from 'react-i18next';
import { AddRowButton, Input, Select } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import { isReferenceUsed, studioId } from '../lib/studio-structure';
import { ProgramReferenceInput } from './program-reference-input';

/**
 * The contract shared by the editors that change a source: they receive the whole source and
 * return a whole new one, not a part.
 */
export interface SourceEditorProps {
  source: StudioSource;
  onChange: (source: StudioSource) => void;
}

export function ReferenceEditor({ source, onChange }: SourceEditorProps) {
  const { t } = useTranslation();
  const { references } = source;
  // Units that would read badly as they are stored. A unit without an entry here, such as kg, is
  // shown as it is.
  const unitNames: Partial<Record<StudioReference['unit'], string>> = {
    count: t('programStudio.metric_reps'),
    rpe: 'RPE',
    zone: t('programStudio.metric_hr_zone'),
  };
  function add(): void {
    // Targets point to a reference by this key, so it is made once and does not follow the label
    // when that is renamed. An id beginning a1b2c3d4-e5f6 gives ref_a1b2c3d4e5f6.
    const key = `ref_${studioId().replaceAll('-', '').slice(0, 12)}`;
    onChange({
      ...source,
      references: [
        ...references,
        { key, label: t('programStudio.newReference'), unit: 'kg', example_value: 100 },
      ],
    });
  }
  return (
    <section className="flex flex-col gap-3">
      <div>
        <h3 className="font-semibold">{t('programStudio.references')}</h3>
        <p className="text-foreground-muted">{t('programStudio.referenceHelp')}</p>
      </div>
      {references.map((reference, index) => {
        // Copies the list with one row replaced and leaves the given source untouched. A part
        // holds just the changed fields, so a new unit keeps the number: 100 in kg becomes 100 in
        // the new unit.
        const change = (part: Partial<StudioReference>) =>
          onChange({ ...source, references: references.with(index, { ...reference, ...part }) });
        // Rows are keyed by the reference's key, not by its label, so a field keeps its focus
        // while the name is typed. The unit arrives as a plain string and is checked against the
        // known units before it is stored. A cleared example is ignored, because a reference must
        // have a number there, and the last one stays in the source.
        return (
          <div key={reference.key} className="grid grid-cols-[3fr_2fr_3fr_auto] items-start gap-2">
            <Input
              label={t('programStudio.referenceName')}
              value={reference.label}
              onChange={({ target }) => change({ label: target.value })}
            />
            <Select
              label={t('programStudio.unit')}
              value={reference.unit}
              options={STUDIO_REFERENCE_UNITS.map((value) => ({
                value,
                label: unitNames[value] ?? value,
              }))}
              onChange={({ target }) =>
                isOneOf(STUDIO_REFERENCE_UNITS, target.value) && change({ unit: target.value })
              }
            />
            <ProgramReferenceInput
              label={t('programStudio.exampleValue')}
              unit={reference.unit}
              value={reference.example_value}
              onChange={(example_value) => example_value !== undefined && change({ example_value })}
            />
            <div className="mt-7">
              <RemoveButton
                icon="trash"
                label={t('programStudio.removeReference')}
                disabled={isReferenceUsed(source, reference.key)}
                onClick={() => onChange({ ...source, references: references.toSpliced(index, 1) })}
              />
            </div>
          </div>
        );
      })}
      <AddRowButton onClick={add}>{t('programStudio.addReference')}</AddRowButton>
    </section>
  );
}
