/*
 * Shows one alert rule as a form with a switch and a number field for each threshold. The fields
 * change only the draft that `useAlertRuleDraft` keeps; submitting the form saves it. Without
 * `canEdit` the fields are disabled and the save button is left out.
 */
import type { AlertRule } from '@shared/analytics/alert-rule';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Input } from '@/components/ui/input';
import { Switch } from '@/components/ui/switch';
import { useAlertRuleDraft } from '../hooks/use-alert-rule-draft';

export function AlertRuleCard({ rule, canEdit }: { rule: AlertRule; canEdit: boolean }) {
  const { t } = useTranslation();
  const { values, isDirty, isSaving, edit, save } = useAlertRuleDraft(rule);
  /** The server may know kinds and thresholds that this build has no text for. */
  const text = (key: string, fallback: string) =>
    t(`settings.alertRules.${key}`, { defaultValue: fallback.replaceAll('_', ' ') });
  // A kind without a text shows its own name with spaces: `low_sleep` would read “low sleep”. The
  // title also names the form and the switch for screen readers.
  const title = text(`kinds.${rule.rule_kind}.title`, rule.rule_kind);

  return (
    <form
      aria-label={title}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        save();
      }}
      className="flex flex-col gap-3 rounded-card border border-hairline p-4"
    >
      <header className="flex items-start justify-between gap-4">
        <div>
          <h2 className="font-semibold">{title}</h2>
          <p className="text-foreground-muted">{text(`kinds.${rule.rule_kind}.body`, '')}</p>
        </div>
        <Switch
          aria-label={title}
          checked={values.enabled}
          disabled={!canEdit}
          onCheckedChange={(enabled) => edit({ enabled })}
        />
      </header>
      <div className="flex items-end gap-3">
        {Object.entries(values.thresholds).map(([name, value]) => (
          <div key={name} className="w-32">
            <Input
              type="number"
              // Without a range: a number outside it is brought into it when it is saved.
              step="any"
              required
              label={text(`thresholds.${name}`, name)}
              value={value}
              disabled={!canEdit}
              onChange={({ target }) => {
                // `valueAsNumber` is NaN for an empty field. Keeping an empty string lets the
                // field stay blank while the user retypes, and `required` then stops the form from
                // being submitted.
                const typed = target.value === '' ? '' : target.valueAsNumber;
                // Copies the other thresholds, since the new object replaces the whole set in this
                // edit: changing `low` to 4 in `{ low: 3, high: 8 }` gives `{ low: 4, high: 8 }`.
                // Existing keys keep their place, so the fields do not change order.
                edit({ thresholds: { ...values.thresholds, [name]: typed } });
              }}
            />
          </div>
        ))}
        {canEdit && (
          <Button
            type="submit"
            variant={isDirty ? 'primary' : 'secondary'}
            loading={isSaving}
            disabled={!isDirty}
            className="ml-auto"
          >
            {t('common.save')}
          </Button>
        )}
      </div>
    </form>
  );
}
