/*
 * Shows the workout editor for a template or a client's plan. The page chooses between two
 * components by mode, so each can call its own structure hook unconditionally, as React requires.
 */
import type { PageProps } from '@/features/contribution';
import { useActorScope } from '@/hooks/use-actor-scope';
import { PlanEditorUsageContext, usePlanEditorUsage } from '@/hooks/use-plan-editor-usage';
import { WorkoutEditor } from '../components/editor/workout-editor';
import { usePlanDisplayedReport } from '../hooks/use-plan-displayed-report';
import { usePlanStructureEditor, useTemplateStructureEditor } from '../hooks/use-structure-editor';

/** Edits a template, or with the mode "plan" a client's plan; in a tab or in a plan's row. */
export function WorkoutTemplateEditorPage({ params: { templateId = '', mode } }: PageProps) {
  const isPlan = mode === 'plan';
  const usage = usePlanEditorUsage('workout', isPlan ? 'client_plan' : 'template', templateId);
  const Editor = isPlan ? PlanEditor : TemplateEditor;
  // The key joins the actor scope and the id: when either changes, React mounts a new editor and
  // drops the old one's local state.
  return (
    <PlanEditorUsageContext value={usage}>
      <Editor key={useActorScope() + templateId} id={templateId} />
    </PlanEditorUsageContext>
  );
}

const TemplateEditor = ({ id }: { id: string }) => (
  <WorkoutEditor id={id} mode="template" editor={useTemplateStructureEditor(id)} plan={null} />
);

function PlanEditor({ id }: { id: string }) {
  const editor = usePlanStructureEditor(id);
  // Reports null while the structure is absent or reading is blocked.
  usePlanDisplayedReport(editor.structure && !editor.readBlocked ? editor.template : null);
  return <WorkoutEditor id={id} mode="plan" editor={editor} plan={editor.template} />;
}
