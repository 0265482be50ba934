import type { BroadcastFaults } from './chat/broadcast-faults';
import type { Documents } from './company/documents';
import type { Reach } from './company/reach';
import type { SyncRows } from './company/sync-rows';
import type { Route } from './http/routes';
import type { Media } from './media/media';
import type { MediaFiles } from './media/media-files';
import type { Accounts } from './people/accounts';
import type { Captcha } from './people/captcha';
import type { MailedCodes } from './people/mailed-codes';
import type { Sessions } from './people/sessions';
import type { Broker } from './realtime/broker';
import type { ChatEvents } from './realtime/chat-events';
import type { HealthEpochs } from './sync/health-epochs';
import type { Interferences } from './sync/interference';
import type { MutationWriter } from './sync/mutation-writer';
import type { Outcomes } from './sync/outcomes';
import type { Pulls } from './sync/pull';
import type { Database } from './tables/database';
import type { RowAccess } from './tables/row-access';

/** The state and services of one running server, shared by all its routes. */
export interface ServerParts {
  /** The synchronised tables, and the server's clock. Every write sends its realtime hints. */
  readonly database: Database;
  /** State that has no table. Like the rows, it survives a restart. */
  readonly documents: Documents;
  /** Permission checks; they throw the 403 or 404 themselves. */
  readonly reach: Reach;
  /** Row filters, for lists of what the caller may see. */
  readonly access: RowAccess;
  /** Which written rows a response includes; a test may leave some out. */
  readonly syncRows: SyncRows;
  /** Writes a row with all the checks of the sync protocol. */
  readonly writer: MutationWriter;
  /** Who may sign in; create, disable, change. */
  readonly people: Accounts;
  readonly sessions: Sessions;
  readonly codes: MailedCodes;
  readonly captcha: Captcha;
  readonly pulls: Pulls;
  /** Mutations that a test lets go wrong. */
  readonly mutations: Interferences;
  readonly outcomes: Outcomes;
  readonly epochs: HealthEpochs;
  readonly media: Media;
  readonly files: MediaFiles;
  readonly broker: Broker;
  /** The numbered chat events: a test may lose or repeat some. */
  readonly chatEvents: ChatEvents;
  /** Recipients whom the next broadcast doesn't reach. */
  readonly broadcastFaults: BroadcastFaults;
}

/** What every `<area>/<name>.routes.ts` exports as `routes`. Called once for each server. */
export type RouteFamily = (parts: ServerParts) => readonly Route[];
