import type { UnknownRecord } from '@shared/core/guards';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  useIntakeSettings,
  useUpdateIntakeSettings,
} from '@/features/surveys/hooks/use-intake-settings';
import {
  changedIntakeSettings,
  EMPTY_INTAKE_SETTINGS,
  INTAKE_SETTINGS_KEYS,
  intakeSettingsFieldError,
} from '@/features/surveys/lib/intake-settings';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { changedFields } from '@/lib/changed-fields';
import { friendlyError } from '@/lib/friendly-error';
import type { FieldError } from '@/lib/overtaken-text';
import { useMutation } from '@/lib/query/view-query';
import {
  COMPANY_FIELDS,
  type FormEdits,
  type FormField,
  INTAKE_FIELD_MAX_LENGTH,
  problemOf,
  textOf,
} from '../lib/company-form';
import { useCompanyDetail, useUpdateCompany } from './use-company';

const SAVED_SHOWN_MS = 3000;
const ALL_FIELDS = [...COMPANY_FIELDS, ...INTAKE_SETTINGS_KEYS];

export type CompanyForm = ReturnType<typeof useCompanyForm>;

/**
 * The company's row and its intake settings as one form. The edits are laid over what is stored: so
 * a colleague's change reaches every field that isn't being edited.
 */
export function useCompanyForm(companyId: string) {
  const { t } = useTranslation();
  const company = useCompanyDetail(companyId);
  const intake = useIntakeSettings();
  const [edits, setEdits] = useState<FormEdits>({});
  /** What each of them replaces, as far as the user has seen it. */
  const [seen, setSeen] = useState<FormEdits>({});
  const stored: UnknownRecord = { ...company.data, ...intake.data };
  const valueIn = (field: FormField) => edits[field] ?? textOf(stored, field);
  const see = (field: FormField) =>
    setSeen((before) => ({ ...before, [field]: textOf(stored, field) }));

  const save = useSave(companyId, (sent) => {
    setEdits((now) => changedFields(now, sent));
    setSeen((before) => ({ ...before, ...sent }));
  });
  const refusal = intakeSettingsFieldError(save.error);

  function errorIn(field: FormField): FieldError {
    // While it is saved, the stored text may be this form's own.
    if (!save.isPending && isOvertaken({ edits, seen }, stored, field))
      return {
        stored: textOf(stored, field),
        onKeepOwn: () => see(field),
        onTakeStored: () => setEdits(({ [field]: _, ...others }) => others),
      };
    // A logo that is stored as a path is no reason to refuse another edit.
    const problem = (field !== 'logo_url' || field in edits) && problemOf(field, valueIn(field));
    if (problem)
      return t(`admin.companySettings.errors.${problem}`, { max: INTAKE_FIELD_MAX_LENGTH });
    const isRefused = refusal?.field === field && edits[field] === save.variables?.edits[field];
    return isRefused ? t(refusal.key) : undefined;
  }

  const isDirty = Object.keys(edits).length > 0;
  useUnsentGuard({
    isUnsent: isDirty,
    isSending: save.isPending,
    text: Object.values(edits).join('\n'),
    discard: () => setEdits({}),
  });
  const faultyField = ALL_FIELDS.find(errorIn);
  const canSave = isDirty && !intake.isLoading && !save.isPending && !faultyField;

  function failure(): string | undefined {
    // The form is longer than the window, so the field that blocks saving may be out of view.
    if (isDirty && faultyField) {
      const field = t(`admin.companySettings.fields.${faultyField}`);
      return t('admin.companySettings.checkField', { field });
    }
    return save.error && !refusal ? friendlyError(save.error) : undefined;
  }

  return {
    company,
    intake,
    valueIn,
    errorIn,
    edit(field: FormField, value: string): void {
      if (!(field in edits)) see(field);
      setEdits(({ [field]: _, ...others }) =>
        value === textOf(stored, field) ? others : { ...others, [field]: value },
      );
    },
    canSave,
    isSaving: save.isPending,
    isSaved: save.data === true && !faultyField,
    failure: failure(),
    save(): void {
      if (canSave) save.mutate({ edits, seen });
    },
  };
}

interface Submission {
  readonly edits: FormEdits;
  readonly seen: FormEdits;
}

/** Whether somebody else has saved another text since this one was begun. */
const isOvertaken = ({ edits, seen }: Submission, stored: UnknownRecord, field: FormField) =>
  field in edits &&
  ![edits[field], seen[field]].some((text) => text?.trim() === textOf(stored, field).trim());

function useSave(companyId: string, onSaved: (sent: FormEdits) => void) {
  const { refetch } = useIntakeSettings();
  const updateIntake = useUpdateIntakeSettings();
  const updateCompany = useUpdateCompany({ silent: true });
  const save = useMutation({
    meta: { silent: true },
    async mutationFn(submission: Submission) {
      const { edits } = submission;
      // The server checks this half, so its refusal comes before the row has changed.
      if (INTAKE_SETTINGS_KEYS.some((name) => name in edits)) {
        // No synchronisation tells what a colleague has saved since these were read.
        const { data: latest = EMPTY_INTAKE_SETTINGS } = await refetch();
        if (INTAKE_SETTINGS_KEYS.some((name) => isOvertaken(submission, { ...latest }, name)))
          return false;
        const patch = changedIntakeSettings(latest, { ...latest, ...edits });
        if (patch) await updateIntake.mutateAsync(patch);
      }
      const changed = COMPANY_FIELDS.filter((field) => field in edits);
      const updates = Object.fromEntries(changed.map((field) => [field, edits[field]?.trim()]));
      if (changed.length > 0) await updateCompany.mutateAsync({ id: companyId, updates });
      return true;
    },
    onSuccess: (isSaved, { edits }) => isSaved && onSaved(edits),
  });
  const { isSuccess, reset } = save;
  useEffect(() => {
    if (!isSuccess) return;
    const timer = setTimeout(reset, SAVED_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [isSuccess, reset]);
  return save;
}
