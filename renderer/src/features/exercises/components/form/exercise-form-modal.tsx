/*
 * Lays out the complete exercise form, for new and existing exercises alike. useExerciseForm holds
 * the values, errors and saving state, and the groups of fields work on them through the form
 * object. The metrics editor keeps its own selection and is reached through a ref, so that saving
 * can store it ahead of the exercise. Uploads are reported up to this component because they block
 * the save button in the footer.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState, Input, PageHeader, Select, Textarea, UIcon } from '@/components/ui';
import { useExerciseForm } from '../../hooks/use-exercise-form';
import { DIFFICULTY_LEVELS, type ExerciseFormData } from '../../lib/exercise-form';
import { NameDuplicates } from '../name-duplicates';
import { CoachingFields } from './coaching-fields';
import { DefaultPrescription } from './default-prescription';
import { ListField } from './list-field';
import { MediaFields } from './media-fields';
import { MetricsSchemaEditor, type MetricsSchemaEditorHandle } from './metrics-schema-editor';
import { MuscleFields } from './muscle-fields';
import { TaxonomyFields } from './taxonomy-fields';

/**
 * A new exercise comes without exerciseId and the props after it, which leaves out the metrics
 * editor and the line about the origin.
 */
interface ExerciseFormModalProps {
  title: string;
  initialData?: Partial<ExerciseFormData>;
  /** For a company's exercise. */
  offersTaxonomy: boolean;
  /** Never reported as a duplicate. */
  excludeId?: string | undefined;
  /**
   * Text that is already translated; it stands in the footer above the buttons, where it stays in
   * view.
   */
  partialSaveHint?: string | undefined;
  /** Shows its own failure, and then rejects. */
  onSubmit: (data: ExerciseFormData) => Promise<unknown>;
  onCancel: () => void;
  /** Only an exercise that exists has metrics to edit. */
  exerciseId?: string;
  /**
   * Used by the metrics editor alone, which gets it together with the id and the schema.
   */
  exerciseUpdatedAt?: string | undefined;
  metricsSchema?: unknown;
  /**
   * Arrives as stored, without a checked shape. DefaultPrescription reads it and renders nothing
   * if it finds no values.
   */
  defaultPrescription?: unknown;
  sourceTemplate?: { id: string; name: string } | undefined;
}

/** Rendered in the library's page, in the place of its list. */
export function ExerciseFormModal({
  title,
  initialData,
  offersTaxonomy,
  excludeId,
  partialSaveHint,
  onSubmit,
  onCancel,
  exerciseId,
  exerciseUpdatedAt,
  metricsSchema,
  defaultPrescription,
  sourceTemplate,
}: ExerciseFormModalProps) {
  const { t } = useTranslation();
  // Stays null for a new exercise, since the metrics editor is not rendered without an id.
  const metrics = useRef<MetricsSchemaEditorHandle>(null);
  // Closing saves only when the exercise already exists; a new one is created by submitting the
  // form.
  const form = useExerciseForm({
    initialData,
    async save(data) {
      // Saving closes the form, which must not drop a changed selection of metrics.
      await metrics.current?.save();
      // Reached only after the metrics have been stored: if that rejects, the exercise is not
      // submitted. For a new exercise there is no editor to wait for, and this follows at once. A
      // rejection from here is passed on to the form hook, so a failed save does not look like a
      // finished one.
      await onSubmit(data);
    },
    onCancel,
    savesOnClose: Boolean(exerciseId),
  });
  // While saving, the fieldset disables the inputs inside it. The footer lies outside, so the
  // cancel button is not disabled with them.
  const { values, field, isSaving } = form;
  // Set by the media fields while a file is on its way. The save button is disabled for that time,
  // so that the form is not submitted from it before the upload has ended.
  const [isUploading, setIsUploading] = useState(false);

  return (
    <form
      noValidate
      aria-label={title}
      onSubmit={form.onSubmit}
      // The footer would lie over what the keyboard reaches.
      className="flex max-w-172 flex-col gap-4 px-6 pt-4 **:scroll-mb-20"
    >
      <PageHeader
        variant="flush"
        className="mb-0"
        title={title}
        subtitle={sourceTemplate && <SourceTemplateBreadcrumb template={sourceTemplate} />}
      />
      {/* What is typed now would be lost when the form closes. */}
      <fieldset disabled={isSaving} className="contents">
        <Input autoFocus label={t('common.name')} {...field('name')} />
        <NameDuplicates name={values.name} excludeId={excludeId} />
        <Textarea
          rows={2}
          label={t('workouts.exerciseForm.description')}
          {...field('description')}
        />
        <Textarea
          rows={3}
          label={t('workouts.exerciseForm.instructions')}
          {...field('instructions')}
        />
        <div className="grid grid-cols-2 gap-4">
          <Select
            label={t('workouts.exerciseForm.difficulty')}
            {...field('difficulty')}
            options={[
              { value: '', label: t('workouts.exerciseForm.notSet') },
              ...DIFFICULTY_LEVELS.map((value) => ({
                value,
                label: t(`workouts.exerciseForm.difficultyLevel.${value}`),
              })),
            ]}
          />
          <ListField
            value={values.tags}
            error={form.errorOf('tags')}
            separator=","
            label={t('workouts.exerciseForm.tags')}
            hint={t('workouts.exerciseForm.tagsHint')}
            onChange={(tags) => form.change({ tags })}
          />
        </div>
        <MuscleFields form={form} />
        {offersTaxonomy && <TaxonomyFields form={form} />}
        <CoachingFields form={form} />
        <MediaFields form={form} isUploading={isUploading} onUploadingChange={setIsUploading} />
        {exerciseId && (
          <MetricsSchemaEditor
            ref={metrics}
            exerciseId={exerciseId}
            updatedAt={exerciseUpdatedAt}
            schema={metricsSchema}
          />
        )}
        <DefaultPrescription prescription={defaultPrescription} />
      </fieldset>
      <footer className="sticky bottom-0 z-sticky flex flex-col gap-3 border-hairline border-t bg-surface-1 py-3">
        {partialSaveHint && <ErrorState variant="compact" message={partialSaveHint} />}
        <div className="flex justify-end gap-3">
          <Button type="button" variant="ghost" onClick={onCancel}>
            {t('common.cancel')}
          </Button>
          <Button type="submit" loading={isSaving} disabled={isUploading}>
            {t('common.save')}
          </Button>
        </div>
      </footer>
    </form>
  );
}

/**
 * Names the template that the exercise is a variant of, as plain text under the page title.
 */
function SourceTemplateBreadcrumb({ template }: { template: { name: string } }) {
  const { t } = useTranslation();
  return (
    <span className="flex items-center gap-1.5">
      <UIcon name="link" size={14} />
      {t('workouts.exerciseForm.variantOf')} {template.name}
    </span>
  );
}
