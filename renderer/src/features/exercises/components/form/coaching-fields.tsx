import { useController, useFormContext } from 'react-hook-form';
import { useTranslation } from 'react-i18next';
import { Input, Select } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { type ExerciseFormData, SPOTTER_NEEDS } from '../../lib/exercise-form';
import { FormSection } from './form-section';
import { ListField } from './list-field';

export function CoachingFields() {
  const { t } = useTranslation();
  const {
    register,
    formState: { errors },
  } = useFormContext<ExerciseFormData>();
  return (
    <FormSection title={t('workouts.exerciseForm.coaching')}>
      {(['formCues', 'commonMistakes', 'safetyNotes'] as const).map((list) => (
        <ListField
          key={list}
          name={`coachingCues.${list}`}
          separator={'\n'}
          label={t(`workouts.exerciseForm.${list}`)}
          hint={t('workouts.exerciseForm.cuesHint')}
        />
      ))}
      <Input
        label={t('workouts.exerciseForm.breathing')}
        error={errors.coachingCues?.breathing?.message}
        {...register('coachingCues.breathing')}
      />
      <div className="grid grid-cols-2 gap-4">
        <Input
          label={t('workouts.exerciseForm.tempo')}
          placeholder="3-1-1-0"
          error={errors.coachingCues?.tempo?.message}
          {...register('coachingCues.tempo')}
        />
        <Select
          label={t('workouts.exerciseForm.needsSpotter')}
          {...register('needsSpotter')}
          options={[
            { value: '', label: t('workouts.exerciseForm.notSet') },
            ...SPOTTER_NEEDS.map((value) => ({
              value,
              label: t(`workouts.exerciseForm.spotter.${value}`),
            })),
          ]}
        />
        <Flag name="isUnilateral" />
        <Flag name="tracksSides" />
      </div>
    </FormSection>
  );
}

function Flag({ name }: { name: 'isUnilateral' | 'tracksSides' }) {
  const { t } = useTranslation();
  const { field } = useController<ExerciseFormData, typeof name>({ name });
  return (
    <Checkbox
      label={t(`workouts.exerciseForm.${name}`)}
      checked={field.value}
      onChange={(event) => field.onChange(event.target.checked)}
    />
  );
}
