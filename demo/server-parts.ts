/*
 * Builds the services of one server around a given world and subscribes them to the database's
 * commits. Most constructors take services built above them, so the order of the statements
 * follows these dependencies. State from an earlier run goes into the accounts, sessions, chat
 * events, outcomes and epochs. The result separates the parts that every route family receives
 * from those that only the starting code needs.
 */
import { BroadcastFaults } from './chat/broadcast-faults';
import { AuditTrail } from './company/audit-trail';
import { Reach } from './company/reach';
import { SyncRows } from './company/sync-rows';
import { DERIVED } from './derived';
import { Media } from './media/media';
import { MediaFiles } from './media/media-files';
import { ObjectStorage } from './media/object-storage';
import { lockGoals } from './metrics/goal-locks';
import { rollUpGoals } from './metrics/goal-rollup';
import { Accounts } from './people/accounts';
import { Captcha } from './people/captcha';
import { CompanyRoles } from './people/company-roles';
import { MailedCodes } from './people/mailed-codes';
import { Sessions } from './people/sessions';
import { Broker } from './realtime/broker';
import { ChatEvents } from './realtime/chat-events';
import { Hints } from './realtime/hints';
import { PurgeOrders } from './realtime/purge-orders';
import type { ServerParts } from './route-family';
import type { Snapshot } from './snapshot';
import { CareCalendar } from './sync/care-calendar';
import { stampParents } from './sync/embedded-rows';
import { Handovers } from './sync/handovers';
import { HealthEpochs } from './sync/health-epochs';
import { Interferences } from './sync/interference';
import { MutationWriter } from './sync/mutation-writer';
import { Outcomes } from './sync/outcomes';
import { Pulls } from './sync/pull';
import { followSources } from './tables/derived-rows';
import { noteRecords } from './training/personal-records';
import type { World } from './world';

interface Surroundings {
  /**
   * Goes to the sessions and the object storage alike. It has to be the same after a restart, or
   * tokens from before it would no longer hold.
   */
  readonly secret: string;
  /** What an earlier run left behind. */
  readonly kept: Snapshot | null;
  /**
   * The calendar's first look compares this moment with the present, so it also finds what turned
   * while no server ran.
   */
  readonly seededAt: Date;
  /** Keeps uploaded files over a restart. */
  readonly mediaFolder: string | null;
  readonly onMail: (email: string, code: string) => void;
  /** The server's own address, known once it listens. */
  readonly address: () => string;
}

/** Everything that a running server consists of beside its connections. */
export function createServerParts(world: World, surroundings: Surroundings) {
  const { clock, database, documents, relations, access } = world;
  // `address` stays a function because the listener is created later, from routes that need these
  // parts. Calling it during construction would reach a `const` that has no value yet, and throw.
  const { secret, kept, seededAt, mediaFolder, onMail, address } = surroundings;
  const people = new Accounts(kept?.accounts);
  const sessions = new Sessions(secret, clock, people, kept?.sessions);
  // Names `realtime` when it resolves a token, whereas HTTP requests pass the bearer token alone.
  const broker = new Broker((token) => sessions.caller(token, 'realtime'));
  const hints = new Hints(people, access, broker);
  const chatEvents = new ChatEvents(database, broker, kept?.chatEvents);
  // Bound, because a method handed over by itself loses its `this`.
  const handovers = new Handovers(database, relations, access, hints.announceTo.bind(hints));
  const purges = new PurgeOrders(database, relations, people, broker);
  const companyRoles = new CompanyRoles(database, people, sessions);
  const audit = new AuditTrail(database);
  // Rows that turn with the clock come without a commit, so the followers registered below never
  // hear of them. The calendar therefore calls the two that depend on who cares for a client
  // directly.
  const calendar = new CareCalendar(database, relations, seededAt, (turned) => {
    purges.follow(turned);
    handovers.follow();
  });

  database.onCommit((commits) => chatEvents.follow(commits));
  database.onCommit((commits) => hints.announce(commits));
  database.onCommit((commits) => companyRoles.follow(commits));
  database.onCommit((commits) => purges.follow(commits));
  // Takes no commits: handovers are looked at again after every commit, whichever tables it
  // touched.
  database.onCommit(() => handovers.follow());
  // From here to `lockGoals` the followers are plain functions. They hold no instance state, so
  // each call passes them the database.
  database.onCommit((commits) => stampParents(database, commits));
  database.onCommit((commits) => rollUpGoals(database, commits));
  database.onCommit((commits) => noteRecords(database, commits));
  database.onCommit((commits) => followSources(DERIVED, database, commits));
  database.onCommit((commits) => lockGoals(database, documents, commits));
  database.onCommit((commits) => audit.follow(commits));

  // The folder is null when the server runs without a snapshot path.
  const files = new MediaFiles(mediaFolder, world.files);
  // Shares one `MediaFiles` with `Media` and the routes, so all of them work on the same files.
  const storage = new ObjectStorage(files, secret);
  const parts: ServerParts = {
    database,
    documents,
    reach: new Reach(database, access),
    access,
    syncRows: new SyncRows(),
    writer: new MutationWriter(database, access),
    people,
    sessions,
    codes: new MailedCodes(clock, onMail),
    captcha: new Captcha(),
    pulls: new Pulls(database, access, handovers),
    mutations: new Interferences(),
    outcomes: new Outcomes(kept?.outcomes),
    epochs: new HealthEpochs(kept?.epochs),
    media: new Media(files, storage, address),
    files,
    broker,
    chatEvents,
    broadcastFaults: new BroadcastFaults(),
  };
  // The caller still has work for these: it wraps each built route with `audit` and calls
  // `calendar.look()` on a timer.
  return { parts, hints, storage, audit, calendar };
}
