import type { TemplateProgressionRuleData } from '@shared/training/template-data';
import { useTranslation } from 'react-i18next';
import { toProgressionRuleView } from '../../lib/progression-rules';
import type { StructureOperations } from '../../lib/structure-operations';
import { RuleList } from './rule-list';

interface TemplateProgressionRulesPanelProps {
  rules: readonly TemplateProgressionRuleData[];
  exerciseId?: string;
  exerciseName?: string;
  onAdd: StructureOperations['addProgressionRule'];
  onToggle: (ruleId: string) => void;
  onDelete: (ruleId: string) => void;
}

export function TemplateProgressionRulesPanel({
  rules,
  exerciseId,
  exerciseName,
  onAdd,
  onToggle,
  onDelete,
}: TemplateProgressionRulesPanelProps) {
  const { t } = useTranslation();
  return (
    <RuleList
      rules={rules.map(toProgressionRuleView)}
      exerciseId={exerciseId}
      exerciseName={exerciseName}
      help={t('workouts.progressionRules.templateHelp')}
      onAdd={onAdd}
      onToggle={({ id }) => onToggle(id)}
      onDelete={onDelete}
    />
  );
}
