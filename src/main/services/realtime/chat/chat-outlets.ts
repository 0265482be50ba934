import type { ChatMessage } from '@shared/chat/records';
import type { SendEvent } from '../../broadcast';
import type { HintOperation } from '../sync-hints';

/** Where incoming chat traffic goes, apart from the mirror. */
export interface ChatOutlets {
  readonly send: SendEvent;
  hint(table: string, operation: HintOperation): void;
  /** Called once for each live message of somebody else, and once for what piled up in a chat. */
  notify(message: ChatMessage): void;
}
