/*
 * Asks for confirmation before a private exercise is shared with the company, and reports whether
 * to ask again. The dialog is open for as long as it is mounted, so the parent shows and hides it
 * by rendering it or not. The optional moments select the body text, into which the exercise's
 * name is filled.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { Dialog } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { promotionBodyKey } from '../lib/promotion';

/** When the promotion happens; with neither, at once. */
export interface PromotionMoment {
  /** When the template is assigned. */
  viaTemplate?: boolean;
  /** When the program template is released. */
  templateRelease?: boolean;
}

interface ExercisePromotionDialogProps extends PromotionMoment {
  exerciseName: string;
  onConfirm: (remember: boolean) => void;
  onCancel: () => void;
}

export function ExercisePromotionDialog({
  exerciseName,
  onConfirm,
  onCancel,
  viaTemplate = false,
  templateRelease = false,
}: ExercisePromotionDialogProps) {
  const { t } = useTranslation();
  // The tick leaves the dialog with a confirmation and is dropped on cancelling, so declining once
  // cannot silence later questions.
  const [remember, setRemember] = useState(false);
  return (
    <Dialog
      open
      hideClose
      role="alertdialog"
      title={t('workouts.promotion.title')}
      onClose={onCancel}
      footer={
        <DialogButtons
          label={t('workouts.promotion.confirm')}
          onCancel={onCancel}
          onConfirm={() => onConfirm(remember)}
        />
      }
    >
      <p className="mb-3 text-foreground-muted">
        {t(promotionBodyKey(viaTemplate, templateRelease), { name: exerciseName })}
      </p>
      <Checkbox
        label={t('workouts.promotion.remember')}
        checked={remember}
        onChange={(event) => setRemember(event.target.checked)}
      />
    </Dialog>
  );
}
