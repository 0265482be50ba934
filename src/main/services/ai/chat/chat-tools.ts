/*
 * Narrows the application's tool catalogue to what the chat may use and ties it to one client
 * context. The model sees definitions without a context id, and `call` adds the id itself before
 * passing the arguments to the service. `authorize` goes through the same `call`, so the check
 * concerns the very context that later calls will use. Tool refusals come back as results, whereas
 * the checks made here throw.
 */
import { AiError, requireAi } from '@shared/ai/ai-error';
import type { AiChatContext } from '@shared/ai/chat';
import type { AiToolDefinition, AiToolResult } from '@shared/ai/records';
import { asRecord, isText, type UnknownRecord } from '@shared/core/guards';
import type { AiService } from '../ai-service';
import { aiToolDefinitions } from '../tools/definitions';

/** Listed one by one, so that a tool added to the catalogue stays closed to the chat. */
const ALLOWED_TOOLS: ReadonlySet<string> = new Set([
  'qv_get_context_status',
  'qv_get_data_inventory',
  'qv_get_dataset_schema',
  'qv_read_client_data',
  'qv_get_client_record',
  'qv_list_metrics',
  'qv_read_metric_series',
  'qv_search_catalog',
  'qv_get_catalog_item',
  'qv_get_action_schema',
  'qv_prepare_workout_plan',
  'qv_prepare_nutrition_plan',
  'qv_prepare_supplement_plan',
  'qv_prepare_workout_entry',
  'qv_prepare_progression_rule',
  'qv_prepare_plan_copy',
  'qv_get_proposal',
  'qv_list_proposals',
  'qv_request_apply',
  'qv_get_operation_status',
  'qv_list_operations',
]);

export type AiChatToolDefinition = Pick<AiToolDefinition, 'name' | 'description' | 'inputSchema'>;

/** What the model may do in one chat context. */
export interface AiChatToolAccess {
  readonly definitions: readonly AiChatToolDefinition[];
  /** Checks that the access still holds, and returns its revision. */
  authorize(chatContext: AiChatContext): Promise<string>;
  call(name: string, args: UnknownRecord): Promise<AiToolResult>;
}

export const NO_CLIENT_TOOLS: AiChatToolAccess = {
  definitions: [],
  // A fixed revision, so that a chat without a client passes authorisation and can still run
  // completions.
  authorize: async () => 'no_client_tools',
  // Rejects instead of throwing at once, so a caller that chains `catch` onto the call receives
  // the refusal.
  call: () => Promise.reject(new AiError('scope_denied', 'Wähle zuerst einen Kunden.')),
};

/** The data of a tool that the application itself called; its refusal is thrown. */
export function dataOf(result: AiToolResult): UnknownRecord {
  if (result.status === 'error') throw new AiError(result.error.code, result.error.message);
  return result.data;
}

/**
 * Builds a new schema and leaves the catalogue's own untouched. With `required` as `['context_id',
 * 'metric']`, the result requires only `['metric']`; a schema without that list gets an empty one.
 */
function withoutContextId(schema: UnknownRecord): UnknownRecord {
  const { context_id: _, ...properties } = asRecord(schema.properties);
  const required = Array.isArray(schema.required) ? schema.required : [];
  return { ...schema, properties, required: required.filter((name) => name !== 'context_id') };
}

/** The allowed tools, bound to one open client context that the model can't leave. */
export function aiChatTools(
  service: AiService,
  connectionId: string,
  contextId: string,
): AiChatToolAccess {
  const definitions = aiToolDefinitions()
    .filter(({ name }) => ALLOWED_TOOLS.has(name))
    .map(({ name, description, inputSchema }) => ({
      name,
      description,
      inputSchema: withoutContextId(inputSchema),
    }));

  async function call(name: string, args: UnknownRecord): Promise<AiToolResult> {
    // Checked again here because a model can name a tool that was not among its definitions.
    requireAi(
      ALLOWED_TOOLS.has(name),
      'scope_denied',
      'Dieses Werkzeug ist im KI-Chat nicht verfügbar.',
    );
    // Leaving the id out is normal, as the model is not told of it. A different id is refused
    // rather than replaced, so the model can't take this client's data for another's.
    requireAi(
      args.context_id === undefined || args.context_id === contextId,
      'scope_denied',
      'Der Werkzeugaufruf gehört zu einem anderen Kontext.',
    );
    // The bound id comes last, so it overrides whatever the arguments hold.
    return service.call(connectionId, name, { ...args, context_id: contextId });
  }

  async function authorize({ clientId, contractId }: AiChatContext): Promise<string> {
    // A context that the service refuses by now comes back as an error result, which `dataOf`
    // turns into a throw.
    const status = dataOf(await call('qv_get_context_status', {}));
    // Compares the open context with the client and contract of the view, so tools bound for one
    // client can't serve the view of another.
    requireAi(
      status.client_id === clientId && status.contract_id === contractId,
      'scope_denied',
      'Die Werkzeugfreigabe gehört zu einem anderen Kunden oder Vertrag.',
    );
    requireAi(isText(status.scope_revision), 'scope_denied', 'Die Werkzeugfreigabe ist ungültig.');
    return status.scope_revision;
  }

  return { definitions, authorize, call };
}
