/** How far each user of this installation has read the chat events. Outlives sign-outs. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import {
  asRecord,
  isFiniteNumber,
  isRecord,
  parseJson,
  type UnknownRecord,
} from '@shared/core/guards';
import { logger } from '../../../logger';
import { desktop } from '../../../platform/current';
import { writeFileAtomically } from '../../atomic-file';

export interface ChatCursors {
  /** The highest delivery sequence seen; 0 for none. */
  readonly delivery: number;
  /** The last of the user's own sequence numbers in unbroken order. Older servers send none. */
  readonly user: number | null;
}

const getChatEventStateFile = () => join(desktop().app.userData, 'chat-event-state.json');

function readAll(): UnknownRecord {
  try {
    return asRecord(parseJson(readFileSync(getChatEventStateFile(), 'utf8')));
  } catch {
    return {};
  }
}

/** Null for a user who is new to this installation. */
export function loadPersistedChatCursors(userId: string): ChatCursors | null {
  const stored = readAll()[userId];
  // Earlier versions stored the delivery cursor alone.
  if (isFiniteNumber(stored)) return { delivery: stored, user: null };
  if (!isRecord(stored)) return null;
  const { delivery, user } = stored;
  return {
    delivery: isFiniteNumber(delivery) ? delivery : 0,
    user: isFiniteNumber(user) ? user : null,
  };
}

export function persistChatCursors(userId: string, cursors: ChatCursors): void {
  try {
    const all = { ...readAll(), [userId]: cursors };
    writeFileAtomically(getChatEventStateFile(), JSON.stringify(all));
  } catch (error) {
    logger.error('[MqttRealtime] Failed to persist chat delivery cursor:', error);
  }
}
