import { AiError, requireAi } from '@shared/ai/ai-error';
import type { AiConnection, AiToolResult } from '@shared/ai/records';
import { logger } from '../../../logger';
import { ReadScope, sessionPremises, withOneRetry } from '../../analytics/read-scope';
import type { AiAccess } from '../ai-access';
import { assertUnlocked } from '../identity';
import { TOOL_CATALOGUE } from './definitions';

/** Every update makes the windows read the state again, so not every call is recorded. */
const USE_RECORDED_EVERY_MS = 60_000;

function recordUse(service: AiAccess, { id, lastUsedAt }: AiConnection): void {
  if (lastUsedAt && Date.now() - Date.parse(lastUsedAt) < USE_RECORDED_EVERY_MS) return;
  service.update((state) => ({
    ...state,
    connections: state.connections.map((each) =>
      each.id === id ? { ...each, lastUsedAt: new Date().toISOString() } : each,
    ),
  }));
}

export async function callTool(
  service: AiAccess,
  connectionId: string,
  name: string,
  args: unknown,
): Promise<AiToolResult> {
  try {
    assertUnlocked();
    const connection = service.connection(connectionId);
    const tool = TOOL_CATALOGUE.get(name);
    requireAi(tool, 'unsupported', 'Unbekanntes Werkzeug.');
    recordUse(service, connection);
    // Learning what a client keeps back ends the read that was under way.
    const run = async () => tool.run(args ?? {}, service, connectionId);
    const data = await withOneRetry(new ReadScope(sessionPremises), run);
    assertUnlocked();
    return { status: 'ok', data };
  } catch (error) {
    if (error instanceof AiError)
      return { status: 'error', error: { code: error.code, message: error.message } };
    // Its text may quote the server, which is not for the assistant.
    logger.warn(`[AI] ${name} failed:`, error);
    const message = 'Die Quelle ist derzeit nicht erreichbar.';
    return { status: 'error', error: { code: 'source_unavailable', message } };
  }
}
