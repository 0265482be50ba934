/*
 * Two controlled inputs, name and description, for a plan that starts from nothing. The values
 * live with the caller: an edit hands back a whole new object with one field replaced, and the
 * inputs show it once it returns as `values`.
 */
import { useTranslation } from 'react-i18next';
import { Input, Textarea } from '@/components/ui';

export interface BlankPlan {
  readonly name: string;
  readonly description: string;
}

/**
 * Shared starting value. Edits copy it by spreading, so it is never changed in place here.
 */
export const EMPTY_PLAN: BlankPlan = { name: '', description: '' };

interface BlankPlanFieldsProps {
  values: BlankPlan;
  namePlaceholder: string;
  nameError?: string | undefined;
  /**
   * Left out, the description has no length limit in the input. Nothing here checks the name; an
   * error is shown when the caller passes one.
   */
  maxDescriptionLength?: number;
  onChange: (values: BlankPlan) => void;
}

/** Names a plan that begins without a template. */
export function BlankPlanFields({
  values,
  namePlaceholder,
  nameError,
  maxDescriptionLength,
  onChange,
}: BlankPlanFieldsProps) {
  const { t } = useTranslation();
  return (
    <>
      <Input
        autoFocus
        label={t('clients.planList.planName')}
        placeholder={namePlaceholder}
        error={nameError}
        value={values.name}
        onChange={({ target }) => onChange({ ...values, name: target.value })}
      />
      <Textarea
        label={t('common.description')}
        placeholder={t('clients.planList.planDescriptionPlaceholder')}
        maxLength={maxDescriptionLength}
        value={values.description}
        onChange={({ target }) => onChange({ ...values, description: target.value })}
      />
    </>
  );
}
