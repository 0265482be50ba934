import { isOneOf } from '@shared/core/guards';
import { type ChangeEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Input } from '@/components/ui/input';
import { Select } from '@/components/ui/select';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { useKeyboard } from '@/hooks/use-keyboard';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import {
  EMPTY_DRAFT,
  type RuleDraft,
  type RuleErrors,
  ruleErrors,
  ruleOf,
} from '../lib/rule-draft';
import {
  ACTION_TYPES,
  isSupportedNotificationRule,
  TRIGGER_TYPES,
  useNotificationRulesStore,
} from '../lib/rules-store';

export function RuleEditor({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  useOpenerFocus();
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  const [isChecked, setChecked] = useState(false);
  const errors: RuleErrors = isChecked ? ruleErrors(draft) : {};
  const texts = [draft.name, draft.description, draft.title, draft.body].filter(Boolean);
  const edit = (changes: Partial<RuleDraft>) => setDraft({ ...draft, ...changes });

  function close(): void {
    setDraft(EMPTY_DRAFT);
    onClose();
  }

  function create(): boolean {
    setChecked(true);
    if (Object.keys(ruleErrors(draft)).length > 0) return false;
    useNotificationRulesStore.getState().addRule(ruleOf(draft));
    close();
    return true;
  }
  useWindowCloseSave(
    () => texts.length > 0,
    async () => {
      if (!create()) throw new Error(t('settings.notificationRules.errors.invalid'));
    },
    {
      getDraft: () => texts.join('\n'),
      discard() {
        close();
        return true;
      },
    },
  );
  useKeyboard('ctrl+enter', create, { label: 'Create Rule', category: 'Settings' });

  const text = (field: 'name' | 'description' | 'title' | 'body') => ({
    label: t(`settings.ruleBuilder.field.${field}`),
    value: draft[field],
    onChange: ({ target }: ChangeEvent<HTMLInputElement>) => edit({ [field]: target.value }),
  });
  const errorOf = (field: keyof RuleErrors) =>
    errors[field] && t(`settings.notificationRules.errors.${errors[field]}`);
  const caveat = isSupportedNotificationRule(ruleOf(draft))
    ? draft.trigger === 'new_contract' && t('settings.ruleBuilder.noEventYet')
    : t('settings.notificationRules.unsupportedRule');

  return (
    <form
      aria-label={t('settings.notificationRules.createRule')}
      onSubmit={(event) => {
        event.preventDefault();
        create();
      }}
      className="grid grid-cols-2 gap-x-4 gap-y-3 rounded-card border border-hairline p-4"
    >
      <Input {...text('name')} error={errorOf('name')} autoFocus />
      <Input {...text('description')} error={errorOf('description')} />
      <Select
        label={t('settings.ruleBuilder.if')}
        value={draft.trigger}
        options={TRIGGER_TYPES.map((value) => ({
          value,
          label: t(`settings.ruleBuilder.trigger.${value}`),
        }))}
        onChange={({ target: { value } }) =>
          isOneOf(TRIGGER_TYPES, value) && edit({ trigger: value })
        }
      />
      <Select
        label={t('settings.ruleBuilder.then')}
        value={draft.action}
        options={ACTION_TYPES.map((value) => ({
          value,
          label: t(`settings.ruleBuilder.action.${value}`),
        }))}
        onChange={({ target: { value } }) =>
          isOneOf(ACTION_TYPES, value) && edit({ action: value })
        }
      />
      {draft.action === 'notify' && (
        <>
          <Input {...text('title')} placeholder={draft.name} />
          <Input {...text('body')} placeholder={draft.description} />
        </>
      )}
      <footer className="col-span-2 flex items-center gap-3">
        <p className="flex-1 text-2xs text-foreground-muted">{caveat}</p>
        <Button type="button" variant="ghost" onClick={onClose}>
          {t('common.cancel')}
        </Button>
        <Button type="submit" variant="primary">
          {t('settings.notificationRules.createRule')}
        </Button>
      </footer>
    </form>
  );
}
