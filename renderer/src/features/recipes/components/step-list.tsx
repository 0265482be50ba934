/*
 * Edits the steps of a recipe as numbered rows, each with a text, a duration and an optional
 * image. The list belongs to the parent, and each edit, move or removal passes it a new array.
 * Adding an image is different: the parent is told which step wants one and has to put the media
 * id into that step itself.
 */
import { useTranslation } from 'react-i18next';
import { Textarea, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { AmountField } from '@/features/nutrition/components/amount-field';
import { RowAction } from '@/features/nutrition/components/row-action';
import { useCachedImage } from '@/hooks/use-cached-image';
import { type RecipeStep, readStep } from '../lib/recipe-data';
import { LineActions } from './line-actions';

interface StepListProps {
  steps: readonly RecipeStep[];
  /**
   * Disables the image buttons alone; texts, durations and the order can still be changed.
   */
  isBusy: boolean;
  /**
   * Gets the key of the step, not its index, so the step can still be found if the list was
   * reordered in the meantime.
   */
  onAddImage: (stepKey: string) => void;
  onChange: (steps: readonly RecipeStep[]) => void;
}

export function StepList({ steps, isBusy, onAddImage, onChange }: StepListProps) {
  const { t } = useTranslation();
  return (
    <section aria-label={t('nutrition.recipes.steps')} className="flex flex-col gap-2">
      <h2 className="font-semibold">{t('nutrition.recipes.steps')}</h2>
      {steps.map((step, index) => {
        // Works on the steps of this render. Fields that change together must go into one call,
        // because a second call before the next render would start from the same old steps and
        // undo the first.
        const change = (fields: Partial<RecipeStep>) =>
          onChange(steps.with(index, { ...step, ...fields }));
        // The number shown is the position, so it changes on a move, while the key stays with the
        // step and keeps its inputs mounted. An empty text takes focus on mount, which puts the
        // cursor into a step just added.
        return (
          <div
            key={step.key}
            className="grid grid-cols-[16px_1fr_80px_auto_auto] items-start gap-2"
          >
            <span className="figures pt-1 text-foreground-muted">{index + 1}</span>
            <div className="flex flex-col gap-2">
              <Textarea
                rows={1}
                autoFocus={step.text === ''}
                aria-label={t('nutrition.recipes.step', { number: index + 1 })}
                value={step.text}
                onChange={({ target }) => change({ text: target.value })}
                className="field-sizing-content min-h-7 resize-none py-[3px]"
              />
              {step.imageMediaId && (
                <StepImage
                  mediaId={step.imageMediaId}
                  onRemove={() => change({ imageMediaId: undefined })}
                />
              )}
            </div>
            <AmountField
              aria-label={t('nutrition.recipes.duration')}
              unit="min"
              step="any"
              value={step.durationMinutes}
              onChange={(durationMinutes) => change({ durationMinutes })}
            />
            <GlyphButton
              icon="image"
              label={t('nutrition.recipes.addImage')}
              disabled={isBusy}
              onClick={() => onAddImage(step.key)}
            />
            <LineActions lines={steps} index={index} onChange={onChange} />
          </div>
        );
      })}
      <RowAction
        icon="plus"
        className="-ml-2 self-start"
        onClick={() => onChange([...steps, readStep({})])}
      >
        {t('nutrition.recipes.addStep')}
      </RowAction>
    </section>
  );
}

/**
 * Removing an image just clears imageMediaId on the step, through the parent's change; nothing is
 * deleted here.
 */
function StepImage({ mediaId, onRemove }: { mediaId: string; onRemove: () => void }) {
  const { t } = useTranslation();
  // As long as there is no src, an icon fills a frame of the same size, so the row doesn't jump
  // when the image appears. A failed load is reported back to the hook through onError.
  const { src, onError } = useCachedImage(mediaId);
  return (
    <div className="flex items-start gap-1">
      <span className="grid h-20 w-28 place-items-center overflow-hidden rounded-control bg-surface-2 text-foreground-subtle">
        {src ? (
          <img src={src} alt="" onError={onError} className="h-20 w-28 object-cover" />
        ) : (
          <UIcon name="image" />
        )}
      </span>
      <RemoveButton icon="trash" label={t('nutrition.recipes.removeImage')} onClick={onRemove} />
    </div>
  );
}
