/*
 * Edits the coaching part of an exercise: three lists, breathing, tempo, the need for a spotter
 * and two flags. The state lives in the form that is passed in; the inputs read from its values
 * and send their changes back through it. The cues are nested one level deeper than the other
 * fields, so two small helpers read them and write them back.
 */
import { useTranslation } from 'react-i18next';
import { Input, Select } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import type { ExerciseForm } from '../../hooks/use-exercise-form';
import { type ExerciseFormData, SPOTTER_NEEDS } from '../../lib/exercise-form';
import { FormSection } from './form-section';
import { ListField } from './list-field';

export function CoachingFields({ form }: { form: ExerciseForm }) {
  const { t } = useTranslation();
  const { values, change, errorAt } = form;
  const { coachingCues } = values;
  // Gathers label, value and error for one cue. The type parameter keeps the value's type tied to
  // the name, so the same helper serves the lists and the single-line inputs.
  const cue = <Name extends keyof ExerciseFormData['coachingCues']>(name: Name) => ({
    label: t(`workouts.exerciseForm.${name}`),
    value: coachingCues[name],
    error: errorAt('coachingCues', name),
  });
  // The form receives the cues as one field, so the untouched ones are sent along. Typing a tempo
  // of 3-1-1-0 hands over that tempo together with the current lists and breathing.
  const changeCues = (cues: Partial<ExerciseFormData['coachingCues']>) =>
    change({ coachingCues: { ...coachingCues, ...cues } });
  return (
    <FormSection title={t('workouts.exerciseForm.coaching')}>
      {(['formCues', 'commonMistakes', 'safetyNotes'] as const).map((list) => (
        <ListField
          key={list}
          {...cue(list)}
          separator={'\n'}
          hint={t('workouts.exerciseForm.cuesHint')}
          onChange={(entries) => changeCues({ [list]: entries })}
        />
      ))}
      <Input
        {...cue('breathing')}
        onChange={({ target }) => changeCues({ breathing: target.value })}
      />
      <div className="grid grid-cols-2 gap-4">
        <Input
          {...cue('tempo')}
          placeholder="3-1-1-0"
          onChange={({ target }) => changeCues({ tempo: target.value })}
        />
        <Select
          label={t('workouts.exerciseForm.needsSpotter')}
          {...form.field('needsSpotter')}
          options={[
            { value: '', label: t('workouts.exerciseForm.notSet') },
            ...SPOTTER_NEEDS.map((value) => ({
              value,
              label: t(`workouts.exerciseForm.spotter.${value}`),
            })),
          ]}
        />
        {(['isUnilateral', 'tracksSides'] as const).map((flag) => (
          <Checkbox
            key={flag}
            label={t(`workouts.exerciseForm.${flag}`)}
            checked={values[flag]}
            onChange={({ target }) => change({ [flag]: target.checked })}
          />
        ))}
      </div>
    </FormSection>
  );
}
