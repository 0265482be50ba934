import type { TemplateProgressionRuleData } from '@shared/training/template-data';
import { createContext, use } from 'react';
import type { EntryExercises } from '../../hooks/use-entry-exercises';
import type { SetDraftRecoveryScope } from '../../hooks/use-raw-field-recovery';
import type { StructureOperations } from '../../lib/structure-operations';

export interface EditedPlan {
  readonly id: string;
  readonly clientId: string | null;
  readonly contractId: string | null;
  /** The day that the rules of its days count from. */
  readonly firstDay: string | null;
}

/** What all entries share. Nothing in it changes with a keystroke in one of them. */
export interface EditorScope {
  readonly operations: StructureOperations;
  readonly readOnly: boolean;
  readonly draftRecovery: SetDraftRecoveryScope;
  readonly exercises: EntryExercises;
  readonly templateRules: readonly TemplateProgressionRuleData[];
  readonly dictatedIds: readonly string[];
  /** Null in a template. */
  readonly plan: EditedPlan | null;
}

export const EditorScopeContext = createContext<EditorScope | null>(null);

export function useEditorScope(): EditorScope {
  const scope = use(EditorScopeContext);
  if (!scope) throw new Error('Only inside the workout editor');
  return scope;
}
