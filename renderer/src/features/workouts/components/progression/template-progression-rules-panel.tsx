/*
 * Shows the rules of a workout template in the same `RuleList` that plans use, by turning the
 * stored data into views and supplying the template's help text; the remaining props go through
 * unchanged.
 */
import type { TemplateProgressionRuleData } from '@shared/training/template-data';
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { toProgressionRuleView } from '../../lib/progression-rules';
import { RuleList } from './rule-list';

interface TemplateProgressionRulesPanelProps
  extends Omit<ComponentProps<typeof RuleList>, 'rules' | 'help' | 'onToggle'> {
  rules: readonly TemplateProgressionRuleData[];
  /**
   * Gets the id alone, without the rule's current state.
   */
  onToggle: (ruleId: string) => void;
}

export const TemplateProgressionRulesPanel = ({
  rules,
  onToggle,
  ...props
}: TemplateProgressionRulesPanelProps) => (
  <RuleList
    {...props}
    rules={rules.map(toProgressionRuleView)}
    help={useTranslation().t('workouts.progressionRules.templateHelp')}
    onToggle={({ id }) => onToggle(id)}
  />
);
