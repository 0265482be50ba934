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
 * The company's row and its intake settings as one form. Only the edits are state, laid over what
 * is stored: so a colleague's change reaches every field that isn't being edited.
 */
export function useCompanyForm(companyId: string) {
  const { t } = useTranslation();
  const company = useCompanyDetail(companyId);
  const intake = useIntakeSettings();
  const [edits, setEdits] = useState<FormEdits>({});
  const stored: UnknownRecord = { ...company.data, ...intake.data };
  const valueIn = (field: FormField) => edits[field] ?? textOf(stored, field);

  const keepEdits = (keep: (field: FormField, value: string) => boolean) =>
    setEdits((now) =>
      Object.fromEntries(
        ALL_FIELDS.flatMap((field) => {
          const value = now[field];
          return value !== undefined && keep(field, value) ? [[field, value]] : [];
        }),
      ),
    );
  const save = useSave(companyId, (sent) => keepEdits((field, value) => value !== sent[field]));
  const refusal = intakeSettingsFieldError(save.error);

  function errorIn(field: FormField): FieldError {
    const known = { ...stored, ...(save.isError && save.variables.intake) };
    if (field in edits && textOf(known, field) !== textOf(stored, field))
      return {
        stored: textOf(stored, field),
        onKeepOwn: save.reset,
        onTakeStored: () => keepEdits((each) => each !== field),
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
      setEdits(({ [field]: _, ...others }) =>
        value === textOf(stored, field) ? others : { ...others, [field]: value },
      );
    },
    canSave,
    isSaving: save.isPending,
    isSaved: save.isSuccess && !faultyField,
    failure: failure(),
    save(): void {
      if (canSave) save.mutate({ edits, intake: intake.data ?? EMPTY_INTAKE_SETTINGS });
    },
  };
}

interface Submission {
  readonly edits: FormEdits;
  readonly intake: typeof EMPTY_INTAKE_SETTINGS;
}

function useSave(companyId: string, onSaved: (sent: FormEdits) => void) {
  const { refetch } = useIntakeSettings();
  const updateIntake = useUpdateIntakeSettings();
  const updateCompany = useUpdateCompany({ silent: true });
  const save = useMutation({
    meta: { silent: true },
    async mutationFn({ edits, intake }: Submission) {
      // The server checks this half, so its refusal comes before the row has changed.
      const patch = changedIntakeSettings(intake, { ...intake, ...edits });
      if (patch) {
        // No synchronisation tells what a colleague has saved since these were read.
        const { data: latest = intake } = await refetch();
        if (INTAKE_SETTINGS_KEYS.some((name) => name in patch && latest[name] !== intake[name]))
          throw new Error('Changed elsewhere');
        await updateIntake.mutateAsync(patch);
      }
      const changed = COMPANY_FIELDS.filter((field) => field in edits);
      const updates = Object.fromEntries(changed.map((field) => [field, edits[field]?.trim()]));
      if (changed.length > 0) await updateCompany.mutateAsync({ id: companyId, updates });
    },
    onSuccess: (_result, { edits }) => onSaved(edits),
  });
  const { isSuccess, reset } = save;
  useEffect(() => {
    if (!isSuccess) return;
    const timer = setTimeout(reset, SAVED_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [isSuccess, reset]);
  return save;
}
