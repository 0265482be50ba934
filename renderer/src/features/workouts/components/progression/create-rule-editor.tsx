/*
 * Lets a trainer set up a new progression rule, from a template or from a type, and save it. The
 * draft lives in useNewRule: the inputs here call its methods and show what it returns, and
 * RuleNumbers gets the same object, so all parts work on one draft. Submitting the form saves the
 * rule. Cancel closes the editor at once, Escape only as long as the draft has no text that would
 * be lost.
 */
import { APPLY_MODES, PROGRESSION_RULE_TYPES } from '@shared/training/progression-vocabulary';
import { useTranslation } from 'react-i18next';
import { Button, Input } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { Segments } from '@/components/ui/segments';
import { focusForm, useOpenerFocus } from '@/hooks/use-editor-focus';
import { type NewRule, useNewRule } from '../../hooks/use-new-rule';
import { useProgressionTemplates } from '../../hooks/use-progression';
import { RuleNumbers } from './rule-numbers';

interface CreateRuleEditorProps {
  /**
   * Has a say in the proposed weight step: for an exercise counted in levels it is 1, for
   * kilograms 2.5.
   */
  loadUnit: string | null | undefined;
  onSave: (rule: NewRule) => unknown;
  onClose: () => void;
}

/**
 * For the template and type choices, which may need more than one line.
 */
const WRAPPING = 'flex-wrap self-start';

export function CreateRuleEditor({ loadUnit, onSave, onClose }: CreateRuleEditorProps) {
  const { t } = useTranslation();
  const { templates } = useProgressionTemplates();
  const rule = useNewRule(loadUnit, onSave, onClose);
  // Settings can be missing from the config: without an apply mode 'review' is shown as chosen,
  // and a note that is emptied goes back to undefined instead of staying as an empty text. The
  // checkbox shows the opposite of isForExercise, so ticking it passes false to setForExercise.
  const { start, config, typeLabel } = rule;
  useOpenerFocus();

  return (
    <form
      ref={focusForm}
      aria-label={t('workouts.progressionRules.addRule')}
      onSubmit={(event) => {
        // Without this the browser would send the form itself and load the page anew.
        event.preventDefault();
        // Nothing here waits for the result; the button shows the progress through isSaving.
        void rule.save();
      }}
      onKeyDown={({ key }) => key === 'Escape' && !rule.hasText && onClose()}
      className="flex flex-col gap-3 pb-2"
    >
      <div className="grid grid-cols-[auto_1fr] items-center gap-x-3 gap-y-2 [&>span]:text-foreground-muted">
        <span>{t('workouts.progressionRules.template')}</span>
        <Segments
          aria-label={t('workouts.progressionRules.template')}
          value={start.template?.id ?? ''}
          onChange={(chosen) => {
            // The segments report only an ID, while applying needs the whole template. An ID that
            // isn't in the list leaves the draft as it is.
            const template = templates.find(({ id }) => id === chosen);
            if (template) rule.applyTemplate(template);
          }}
          options={templates.map((each) => ({ value: each.id, label: rule.templateLabel(each) }))}
          className={`${WRAPPING} justify-self-start`}
        />
        <span>{t('common.type')}</span>
        <Segments
          aria-label={t('common.type')}
          value={start.type}
          onChange={rule.chooseType}
          options={PROGRESSION_RULE_TYPES.map((value) => ({ value, label: typeLabel(value) }))}
          className={`${WRAPPING} justify-self-start`}
        />
        <span>{t('workouts.progressionRules.applyMode')}</span>
        <Segments
          aria-label={t('workouts.progressionRules.applyMode')}
          value={config.applyMode ?? 'review'}
          onChange={(applyMode) => rule.change({ applyMode })}
          options={APPLY_MODES.map((value) => ({
            value,
            label: t(`workouts.progressionRules.${value}`),
          }))}
          className="justify-self-start"
        />
      </div>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(150px,1fr))] gap-3">
        <Input
          label={t('workouts.templateList.name')}
          placeholder={rule.ownName}
          value={rule.name}
          onChange={({ target }) => rule.setName(target.value)}
        />
        <RuleNumbers rule={rule} />
      </div>
      <Input
        label={t('common.note')}
        value={config.notes ?? ''}
        onChange={({ target }) => rule.change({ notes: target.value || undefined })}
      />
      <footer className="flex items-center justify-end gap-2">
        <Checkbox
          label={t('workouts.progressionRules.allExercises')}
          checked={!rule.isForExercise}
          onChange={({ target }) => rule.setForExercise(!target.checked)}
        />
        <Button type="button" variant="ghost" size="sm" className="ml-auto" onClick={onClose}>
          {t('common.cancel')}
        </Button>
        <Button type="submit" size="sm" loading={rule.isSaving}>
          {t('workouts.progressionRules.saveRule')}
        </Button>
      </footer>
    </form>
  );
}
