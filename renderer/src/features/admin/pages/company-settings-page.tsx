/*
 * Shows and edits the details of one company, section by section. A single form object from
 * useCompanyForm is handed down through the components: values and errors are read from it, and
 * each edit goes back to it under the field's name. The company's own data must be read before any
 * section appears, while the intake settings are waited for only inside their section. Without
 * permission to edit, the fields are disabled and there is no save button.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { SettingsGroup } from '@/components/settings-group';
import { Input, Textarea } from '@/components/ui';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { INTAKE_SETTINGS_KEYS } from '@/features/surveys/lib/intake-settings';
import { useCompanyId } from '@/hooks/use-company-id';
import { useTablePermission } from '@/hooks/use-table-permission';
import { countryOptions } from '@/lib/countries';
import type { FieldError } from '@/lib/overtaken-text';
import { AdminPageShell } from '../components/admin-kit';
import { CompanyDashboardTemplateSection } from '../components/company-dashboard-template-section';
import { SaveNotice } from '../components/save-notice';
import { type CompanyForm, useCompanyForm } from '../hooks/use-company-form';
import { COMPANY_SECTIONS, type FormField } from '../lib/company-form';

/**
 * These take both columns of the grid; every other field takes one.
 */
const WIDE_FIELDS: readonly FormField[] = ['address_street', 'reply_note'];

/**
 * The key remounts everything below when the company changes, so text typed for one company is not
 * carried into the form of the next. Without an id no form is mounted.
 */
export function CompanySettingsPage() {
  const companyId = useCompanyId();
  return companyId && <CompanySettings key={companyId} companyId={companyId} />;
}

/**
 * Spreading `false` adds no props, which is how the save button disappears without canEdit. The
 * fieldset disables the native controls inside it, and its `contents` class keeps it from adding a
 * box to the layout.
 */
function CompanySettings({ companyId }: { companyId: string }) {
  const { t } = useTranslation();
  const form = useCompanyForm(companyId);
  const { canEdit } = useTablePermission('companies');
  return (
    <AdminPageShell
      title={t('admin.sidebar.items.admin-company')}
      subtitle={t('admin.companySettings.subtitle')}
      icon="building"
      {...(canEdit && {
        primaryAction: {
          label: t(form.isSaving ? 'admin.common.saving' : 'admin.common.saveChanges'),
          disabled: !form.canSave,
          loading: form.isSaving,
          onClick: form.save,
        },
      })}
    >
      <div className="max-w-160">
        <SaveNotice saved={form.isSaved} failure={form.failure} />
        <ReadView read={form.company}>
          {() => (
            <fieldset disabled={!canEdit} className="contents">
              {(['general', 'address', 'legal'] as const).map((section) => (
                <SettingsGroup key={section} title={t(`admin.companySettings.sections.${section}`)}>
                  <Fields form={form} fields={COMPANY_SECTIONS[section]} />
                </SettingsGroup>
              ))}
              <SettingsGroup title={t('admin.companySettings.sections.intake')}>
                <ReadView read={form.intake}>
                  {() => <Fields form={form} fields={INTAKE_SETTINGS_KEYS} />}
                </ReadView>
              </SettingsGroup>
              <CompanyDashboardTemplateSection companyId={companyId} />
            </fieldset>
          )}
        </ReadView>
      </div>
    </AdminPageShell>
  );
}

/**
 * Company sections and intake settings both come through here, so one form object serves them all.
 */
const Fields = ({ form, fields }: { form: CompanyForm; fields: readonly FormField[] }) => (
  <div className="grid grid-cols-2 gap-4 pt-1">
    {fields.map((field) => (
      <div key={field} className={WIDE_FIELDS.includes(field) ? 'col-span-2' : undefined}>
        <FormControl form={form} field={field} />
      </div>
    ))}
  </div>
);

function FormControl({ form, field }: { form: CompanyForm; field: FormField }) {
  const { t } = useTranslation();
  // Only puts a star on the label. Whether a value is accepted is decided by the form, which
  // reports through errorIn.
  const isRequired = field === 'name' || field === 'email';
  const props = {
    label: `${t(`admin.companySettings.fields.${field}`)}${isRequired ? ' *' : ''}`,
    value: form.valueIn(field),
    error: form.errorIn(field),
  };
  // An empty value means something different in each of the two: “Not given” for the address, “As
  // in the company’s address” for phone numbers. The label is therefore looked up by field.
  if (field === 'address_country' || field === 'default_country') {
    const emptyLabel = t(`admin.companySettings.noCountry.${field}`);
    return (
      <CountrySelect
        {...props}
        emptyLabel={emptyLabel}
        onChange={(code) => form.edit(field, code)}
      />
    );
  }
  // Both components take the same props and report through event.target.value, so only the
  // component has to be chosen.
  const Control = field === 'reply_note' ? Textarea : Input;
  return <Control {...props} onChange={(event) => form.edit(field, event.target.value)} />;
}

interface CountrySelectProps {
  label: string;
  value: string;
  error: FieldError;
  /**
   * Used twice: as the placeholder and as the label of the option with the empty value.
   */
  emptyLabel: string;
  onChange: (code: string) => void;
}

/**
 * `value` stays in props, since it is needed here for the options and is passed on to the select
 * as well.
 */
function CountrySelect({ emptyLabel, ...props }: CountrySelectProps) {
  const { language } = useTranslation().i18n;
  const { value } = props;
  const options = useMemo(() => {
    const countries = countryOptions(language).map(({ code, name }) => ({
      value: code,
      label: name,
    }));
    // An older company may have written its country out.
    const isListed = value === '' || countries.some((country) => country.value === value);
    // If the list has the code DE, a stored DE adds nothing. A stored “Deutschland” matches no
    // code, so it becomes an option of its own, placed before the countries; otherwise the select
    // would have no option for the current value. An empty value is covered by the first option.
    return [
      { value: '', label: emptyLabel },
      ...(isListed ? [] : [{ value, label: value }]),
      ...countries,
    ];
  }, [language, emptyLabel, value]);
  return <SearchableSelect {...props} placeholder={emptyLabel} options={options} />;
}
