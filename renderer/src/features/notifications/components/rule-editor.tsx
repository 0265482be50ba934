/*
 * A form that builds a new notification rule from a draft. The inputs and the two lists change the
 * draft held by the form hook, which is handed the check, the save and the discard as callbacks.
 * Saving turns the draft into a rule, adds it to the rules store and closes the editor. What a
 * list reports is a plain string, so it has to be one of the known triggers or actions before it
 * reaches the draft.
 */
import { isOneOf } from '@shared/core/guards';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Input } from '@/components/ui/input';
import { Select } from '@/components/ui/select';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useOpenerFocus } from '@/hooks/use-editor-focus';
import { useKeyboard } from '@/hooks/use-keyboard';
import { EMPTY_DRAFT, ruleErrors, ruleOf } from '../lib/rule-draft';
import {
  ACTION_TYPES,
  caveatOf,
  TRIGGER_TYPES,
  useNotificationRulesStore,
} from '../lib/rules-store';

export function RuleEditor({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  useOpenerFocus();
  const element = useRef<HTMLFormElement>(null);
  const form = useDraftForm({
    initial: EMPTY_DRAFT,
    // ruleErrors names an error by the last part of its translation key. A field without an error
    // passes its falsy value through, so no text is looked up for it.
    validate(draft) {
      const { name, description } = ruleErrors(draft);
      return {
        name: name && t(`settings.notificationRules.errors.${name}`),
        description: description && t(`settings.notificationRules.errors.${description}`),
      };
    },
    async save(draft) {
      // The rule is added before the editor closes, so if building or adding it throws, the editor
      // and its draft stay on screen.
      useNotificationRulesStore.getState().addRule(ruleOf(draft));
      onClose();
    },
    discard: onClose,
  });
  const { values } = form;
  // requestSubmit raises the form's submit event, so the shortcut goes through form.onSubmit just
  // as the submit button does. A plain submit() would skip that handler.
  useKeyboard('ctrl+enter', () => element.current?.requestSubmit(), {
    label: 'Create Rule',
    category: 'Settings',
  });

  const text = (field: 'name' | 'description' | 'title' | 'body') => ({
    label: t(`settings.ruleBuilder.field.${field}`),
    ...form.field(field),
  });
  // Worked out from the draft on each render, before any check, so ruleOf must cope with
  // half-filled values such as an empty name. The result is a translation key, or falsy when there
  // is nothing to warn about.
  const caveat = caveatOf(ruleOf(values));

  return (
    <form
      ref={element}
      noValidate
      aria-label={t('settings.notificationRules.createRule')}
      onSubmit={form.onSubmit}
      className="grid grid-cols-2 gap-x-4 gap-y-3 rounded-card border border-hairline p-4"
    >
      <Input {...text('name')} autoFocus />
      <Input {...text('description')} />
      <Select
        label={t('settings.ruleBuilder.if')}
        value={values.trigger}
        options={TRIGGER_TYPES.map((value) => ({
          value,
          label: t(`settings.ruleBuilder.trigger.${value}`),
        }))}
        onChange={({ target: { value } }) =>
          isOneOf(TRIGGER_TYPES, value) && form.change({ trigger: value })
        }
      />
      <Select
        label={t('settings.ruleBuilder.then')}
        value={values.action}
        options={ACTION_TYPES.map((value) => ({
          value,
          label: t(`settings.ruleBuilder.action.${value}`),
        }))}
        onChange={({ target: { value } }) =>
          isOneOf(ACTION_TYPES, value) && form.change({ action: value })
        }
      />
      {values.action === 'notify' && (
        <>
          <Input {...text('title')} placeholder={values.name} />
          <Input {...text('body')} placeholder={values.description} />
        </>
      )}
      <footer className="col-span-2 flex items-center gap-3">
        <p className="flex-1 text-2xs text-foreground-muted">{caveat && t(caveat)}</p>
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
