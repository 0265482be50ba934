/*
 * Turns a wanted change into a stored proposal, submits it to the trainer and reports how it went.
 * Preparing builds the steps and saves a draft; requesting approval ties one revision of that
 * draft to an operation that waits for a decision. Both live in the service's state and are
 * changed only through service.update, while the reading tools show reduced views of them. The
 * caller has to pass on the revision from the summary, so a draft replaced in between can't be
 * submitted by mistake.
 */
import { randomUUID } from 'node:crypto';
import { ACTION_PAYLOADS, AI_ACTIONS, type AiAction } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import { reference, text } from '@shared/ai/payloads/fields';
import { type AiOperation, type AiProposal, isOpenProposal, uid } from '@shared/ai/records';
import { asRecord, isOneOf } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { z } from 'zod';
import { inputHashOf, reconcileOperations } from '../approvals';
import { sanitizeAiData } from '../sanitize';
import { EXECUTION_VERSION, patchProposals } from '../state/transitions';
import { type ContextCall, contextTool, pageArguments } from './tool';

/** What is prepared on a Friday can be approved after a long weekend. */
const OPEN_FOR_MS = 4 * DAY_MS;
const NOT_OPEN = 'Dieser Vorschlag ist nicht mehr offen.';

/**
 * Used twice: it limits what prepareTool accepts and removes the same actions from
 * qv_prepare_action. An action added here without a tool of its own could not be prepared by
 * either way.
 */
const WITH_OWN_TOOL = [
  'workout_plan',
  'nutrition_plan',
  'supplement_plan',
  'workout_entry',
  'progression_rule',
  'plan_copy',
] as const;

const proposalArguments = {
  proposal_id: uid
    .optional()
    .describe('Der offene Vorschlag, den dieser berichtigt und ersetzt. Fehlt bei neuen.'),
  target_ref: reference
    .optional()
    .describe('Der Datensatz, der geändert wird: Nenne nur, was anders wird. Fehlt bei neuen.'),
  rationale: text.describe('Die Begründung, die der Trainer liest.'),
  evidence: z.array(z.string().max(1000)).max(50).default([]),
};
/**
 * The payload is unknown because its schema differs from tool to tool. The tools built by
 * prepareTool declare the schema of their action, whereas qv_prepare_action declares any object,
 * so prepare can't rely on the fields being right.
 */
type ProposalArguments = z.output<z.ZodObject<typeof proposalArguments>> & { payload: unknown };

const OUTDATED =
  'Nichts ist geschrieben: Was der Vorschlag ändert oder voraussetzt, ist inzwischen anders. Lies es neu, und schlage es danach noch einmal vor.';

/**
 * The type demands a note for each status, so a new status doesn't compile until it has one.
 */
const STATUS_NOTES: Readonly<Record<AiOperation['status'], string>> = {
  awaiting_approval: 'Wartet auf die Freigabe des Trainers. Nichts ist geschrieben.',
  running: 'Wird gerade ausgeführt.',
  sync_pending: 'Nur lokal gespeichert. Die Bestätigung des Servers steht aus.',
  partial: 'Der Ausgang ist unklar. Lies nach, bevor du es erneut vorschlägst.',
  completed: 'Vom Server bestätigt.',
  failed: 'Fehlgeschlagen.',
  rejected: 'Abgelehnt oder verfallen. Nichts ist geschrieben.',
};

/**
 * Carries the revision because qv_request_apply asks for it together with the id.
 */
const summaryOf = (proposal: AiProposal) => ({
  proposal_id: proposal.id,
  revision: proposal.revision,
  action: proposal.action,
  state: proposal.state,
  step_count: proposal.steps.length,
  created_at: proposal.createdAt,
  expires_at: proposal.expiresAt,
});

/**
 * A version conflict replaces the note of the status: a failed operation with that error tells the
 * assistant to read again and propose anew instead of just saying that it failed. Status and error
 * are still given as they are.
 */
const viewOf = (operation: AiOperation) => ({
  operation_id: operation.id,
  proposal_id: operation.proposalId,
  status: operation.status,
  note: operation.error === 'version_conflict' ? OUTDATED : STATUS_NOTES[operation.status],
  error: operation.error,
  completed_steps: operation.completedStepIds.length,
  updated_at: operation.updatedAt,
});

/** Only those of the present grant: an older one may quote data that is no longer granted. */
const proposalsOf = ({ service, ctx }: ContextCall) =>
  service.state().proposals.filter(({ context }) => context.scopeRevision === ctx.scopeRevision);

/**
 * Filtered by connection and contract, not by the grant's revision as proposals are. After a
 * change of the grant, an operation can therefore still be followed although its proposal is no
 * longer found.
 */
const operationsOf = ({ service, ctx }: ContextCall) =>
  service
    .state()
    .operations.filter(
      (each) => each.connectionId === ctx.connectionId && each.contractId === ctx.contractId,
    );

/**
 * A proposal made under another grant revision counts as not found here, so reading, replacing and
 * submitting it all end with the same error.
 */
function proposalOf(call: ContextCall, id: string): AiProposal {
  const proposal = proposalsOf(call).find((each) => each.id === id);
  requireAi(proposal, 'not_found', 'Vorschlag nicht verfügbar.');
  return proposal;
}

/** One that the trainer has approved may be half written. */
function assertReplaceable(call: ContextCall, id: string): void {
  // An operation that still waits doesn't stand in the way, since prepare removes it with the old
  // content. Any other status does, including failed and rejected.
  const isDecided = operationsOf(call).some(
    ({ proposalId, status }) => proposalId === id && status !== 'awaiting_approval',
  );
  requireAi(isOpenProposal(proposalOf(call, id)) && !isDecided, 'approval_expired', NOT_OPEN);
}

/**
 * Builds the steps and stores them as a draft, either new or in place of an open one. State is
 * touched only at the end, so an error while building leaves the former proposal and its operation
 * as they were.
 */
async function prepare(action: AiAction, args: ProposalArguments, call: ContextCall) {
  const { service, ctx, reads } = call;
  const { proposal_id: replacedId, payload, target_ref: targetRef, rationale, evidence } = args;
  const change = await service.deps.buildSteps({
    action,
    payload,
    targetRef,
    refs: service.refs,
    reads,
  });
  // Building the steps takes time, in which the context or the trainer's decision can change. Both
  // checks therefore stand after the await, and no further await may come between them and the
  // update.
  call.assertCurrent();
  if (replacedId) assertReplaceable(call, replacedId);
  // A replacement keeps the id but gets a new revision, so a request that still names the old
  // revision fails with version_conflict. Its time also starts again: replaced on the third day,
  // it stays open until the seventh.
  const proposal: AiProposal = {
    id: replacedId ?? randomUUID(),
    revision: randomUUID(),
    connectionId: ctx.connectionId,
    clientId: ctx.clientId,
    identity: ctx.identity,
    action,
    state: 'draft',
    payload: asRecord(payload),
    targetRef,
    ...change,
    evidence,
    rationale,
    context: ctx,
    policyVersion: call.policyVersion,
    executionVersion: EXECUTION_VERSION,
    expiresAt: new Date(Date.now() + OPEN_FOR_MS).toISOString(),
  };
  // A replacement keeps its place in the list, a new proposal goes to the end. For a new one
  // replacedId is undefined, which equals no operation's proposalId, so the filter keeps them all.
  service.update(({ proposals, operations, ...state }) => ({
    ...state,
    proposals: replacedId
      ? proposals.map((each) => (each.id === replacedId ? proposal : each))
      : [...proposals, proposal],
    // The trainer was asked about the former content.
    operations: operations.filter(({ proposalId }) => proposalId !== replacedId),
  }));
  return summaryOf(proposal);
}

/**
 * Asking twice is harmless: the second call returns the operation of the first. After a
 * replacement there is no such operation any more, so the new revision gets one of its own.
 */
function requestApply(call: ContextCall, proposalId: string, revision: string): AiOperation {
  const { service, ctx } = call;
  const proposal = proposalOf(call, proposalId);
  requireAi(proposal.revision === revision, 'version_conflict', 'Vorschlag geändert.');
  const earlier = operationsOf(call).find((each) => each.proposalId === proposalId);
  // Has to come before the check for a draft. The first request moves the proposal to
  // awaiting_approval, so in the other order a repeated request would be refused instead of
  // getting its operation back.
  if (earlier) return earlier;
  requireAi(proposal.state === 'draft', 'approval_expired', NOT_OPEN);
  const operation: AiOperation = {
    id: randomUUID(),
    proposalId,
    connectionId: ctx.connectionId,
    contextId: ctx.id,
    clientId: ctx.clientId,
    contractId: ctx.contractId,
    identity: ctx.identity,
    status: 'awaiting_approval',
    error: null,
    inputHash: inputHashOf(proposal),
    completedStepIds: [],
    updatedAt: new Date().toISOString(),
  };
  // The proposal's state and the new operation change in one update, so no reader meets a
  // submitted proposal without its operation. The operation is added at the end, which the
  // newest-first list depends on.
  service.update((state) => ({
    ...patchProposals(state, ({ id }) => id === proposalId, { state: 'awaiting_approval' }),
    operations: [...state.operations, operation],
  }));
  return operation;
}

const preparing = (title: string, what: string) => ({
  title,
  description: `${what} Es entsteht nur ein Vorschlag; lege ihn mit qv_request_apply dem Trainer vor.`,
  readOnly: false,
});

/**
 * Puts the schema of the action itself into the tool's input, so the assistant sees the payload's
 * fields without asking qv_get_action_schema first.
 */
const prepareTool = (action: (typeof WITH_OWN_TOOL)[number], title: string, what: string) =>
  contextTool(
    preparing(title, what),
    { payload: ACTION_PAYLOADS[action], ...proposalArguments },
    (args, call) => prepare(action, args, call),
  );

/**
 * Both lists are stored oldest first and turned round for display. The reversing works on the
 * array that map has just made; reversing the state's own array would change its order in place.
 */
export const PROPOSAL_TOOLS = {
  qv_get_action_schema: contextTool(
    {
      title: 'Schema einer Aktion',
      description: 'Beschreibt die Felder, die payload bei dieser Aktion annimmt.',
      readOnly: true,
    },
    { action: z.enum(AI_ACTIONS) },
    ({ action }) => ({ action, schema: z.toJSONSchema(ACTION_PAYLOADS[action], { io: 'input' }) }),
  ),
  qv_prepare_workout_plan: prepareTool(
    'workout_plan',
    'Trainingsplan vorbereiten',
    'Legt einen Trainingsplan als Entwurf an oder ändert einen, nur mit Übungen der Bibliothek. Veröffentlicht gilt er neben den bisherigen, auch an denselben Tagen.',
  ),
  qv_prepare_nutrition_plan: prepareTool(
    'nutrition_plan',
    'Ernährungsplan vorbereiten',
    'Legt einen Ernährungsplan an oder ändert einen, nur mit Lebensmitteln des Katalogs. Ein aktiver Plan löst den bisherigen endgültig ab, auch wenn er selbst nur eine Woche gilt.',
  ),
  qv_prepare_supplement_plan: prepareTool(
    'supplement_plan',
    'Supplementplan vorbereiten',
    'Legt einen Supplementplan an oder ändert einen. Mehrere gelten nebeneinander.',
  ),
  qv_prepare_workout_entry: prepareTool(
    'workout_entry',
    'Trainingseintrag vorbereiten',
    'Hängt einen Eintrag an die Einheit in workout_ref an oder ändert den in target_ref. Mehreres in einer Einheit fasst die Aktion workout_session zusammen; was wegfällt, schlage erst danach vor.',
  ),
  qv_prepare_progression_rule: prepareTool(
    'progression_rule',
    'Progressionsregel vorbereiten',
    'Legt eine Regel für den Plan in plan_ref an oder ändert die in target_ref.',
  ),
  qv_prepare_plan_copy: prepareTool(
    'plan_copy',
    'Plankopie vorbereiten',
    'Kopiert einen Plan des Klienten. Die Kopie eines Trainingsplans ist ein Entwurf und gilt veröffentlicht neben dem Original. Die eines Ernährungsplans gilt erst mit is_active.',
  ),
  qv_prepare_action: contextTool(
    preparing(
      'Weitere Änderung vorbereiten',
      'Für alle Aktionen ohne eigenes Werkzeug. Lies zuerst qv_get_action_schema.',
    ),
    {
      action: z.enum(AI_ACTIONS.filter((action) => !isOneOf(WITH_OWN_TOOL, action))),
      payload: z.record(z.string(), z.unknown()),
      ...proposalArguments,
    },
    (args, call) => prepare(args.action, args, call),
  ),
  qv_get_proposal: contextTool(
    {
      title: 'Vorschlag lesen',
      description: 'Zeigt einen Vorschlag mit seinen Schritten.',
      readOnly: true,
    },
    { proposal_id: uid },
    ({ proposal_id }, call) => {
      const proposal = proposalOf(call, proposal_id);
      // Only these five fields of a step are shown, and each step goes through sanitizeAiData
      // first, because values and before hold content of records.
      const steps = proposal.steps.map(({ table, operation, label, values, before }) =>
        sanitizeAiData({ table, operation, label, values, before }),
      );
      return { ...summaryOf(proposal), rationale: proposal.rationale, steps };
    },
  ),
  qv_list_proposals: contextTool(
    {
      title: 'Vorschläge',
      description: 'Nennt die Vorschläge zu diesem Klientenvertrag, neueste zuerst.',
      readOnly: true,
    },
    pageArguments,
    (args, call) => call.page(proposalsOf(call).map(summaryOf).reverse(), args, 'proposals'),
  ),
  qv_request_apply: contextTool(
    {
      title: 'Freigabe anfragen',
      description:
        'Legt einen Vorschlag dem Trainer vor. Geschrieben wird erst, wenn er ihn in Quorvandel bestätigt. Eine zweite Anfrage liefert denselben Vorgang.',
      readOnly: false,
    },
    { proposal_id: uid, revision: uid },
    ({ proposal_id, revision }, call) => viewOf(requestApply(call, proposal_id, revision)),
  ),
  qv_get_operation_status: contextTool(
    {
      title: 'Status eines Vorgangs',
      description: 'Nur completed heißt erledigt; sync_pending wartet noch auf den Server.',
      readOnly: true,
    },
    { operation_id: uid },
    async ({ operation_id }, call) => {
      // Looks the operation up anew at each call, because reconciling may put another object into
      // the state. Keeping the first one would report sync_pending even after the server has
      // confirmed. If it is gone by then, the answer is not_found.
      const current = () => {
        const operation = operationsOf(call).find(({ id }) => id === operation_id);
        requireAi(operation, 'not_found', 'Vorgang nicht verfügbar.');
        return operation;
      };
      // Otherwise it would only move on while the trainer has the AI page open.
      if (current().status === 'sync_pending') await reconcileOperations(call.service);
      return viewOf(current());
    },
  ),
  qv_list_operations: contextTool(
    {
      title: 'Vorgänge',
      description: 'Nennt die Vorgänge zu diesem Klientenvertrag, neueste zuerst.',
      readOnly: true,
    },
    pageArguments,
    (args, call) => call.page(operationsOf(call).map(viewOf).reverse(), args, 'operations'),
  ),
};
