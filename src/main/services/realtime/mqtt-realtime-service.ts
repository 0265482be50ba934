import type { RealtimeConnection } from '@shared/bridge/members/chat';
import type { ChatMessage } from '@shared/chat/records';
import { failureText } from '@shared/core/failure-text';
import { isRecord, parseJson } from '@shared/core/guards';
import type { Release } from '@shared/core/release';
import { isConnectionLifecycleError } from '@shared/sdk/transport-noise';
import type { MqttClient } from 'mqtt';
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import type { DesktopWindow } from '../../platform/desktop';
import { Emitter } from '../../platform/emitter';
import { drainChatQueue } from '../chat/outbox/current-queue';
import { chatPresenceService } from '../chat/presence-service';
import { heavyTurn } from '../heavy-turn';
import { addBreadcrumb } from '../performance/telemetry';
import { mainSdkService } from '../sdk/main-sdk-service';
import { sha256 } from '../sha256';
import { drainSideQueues } from '../sync/side-queues';
import { AttachedWindows } from './attached-windows';
import { type BrokerCredentials, fetchCredentials } from './broker-credentials';
import { type IncomingChat, openIncomingChat } from './chat/incoming-chat';
import { pacedMessages } from './paced-messages';
import { Reconnection } from './reconnection';
import { type SyncHintListener, SyncHints } from './sync-hints';
import { routeMessage } from './topic-router';

const TOPICS = [
  'sync-hints',
  'chat/#',
  'typing/#',
  'presence/#',
  'clock',
  'health/#',
  'notifications',
];
const OPERATION_WORDS = { c: 'INSERT', u: 'UPDATE', d: 'DELETE' } as const;

const STARTING: RealtimeConnection = { status: 'starting' };

interface Session {
  readonly userId: string;
  readonly chat: IncomingChat;
  wasConnected?: true;
}

/** The one connection to the server's broker: hints at changes elsewhere, and live chat. */
export class MqttRealtimeService {
  readonly windows = new AttachedWindows();
  private client: MqttClient | null = null;
  private session: Session | null = null;
  private connectionState = STARTING;
  /** Changes with every manual reconnect and clean-up: work of an earlier connection is stale. */
  private connectionGeneration = 0;
  private readonly reconnection = new Reconnection({
    connect: () => void this.connect(),
    scheduled: ({ attempt, delay, maxAttempts }) => {
      this.connectionState = { status: 'reconnecting', attempt, maxAttempts };
      this.windows.send('onRealtimeReconnecting', { attempt, delay, maxAttempts });
    },
    disconnected: ({ reason, attempts }) => {
      this.connectionState = { status: 'disconnected', reason };
      this.windows.send('onRealtimeDisconnected', { reason, attempts });
    },
  });
  private readonly link = new Emitter<{
    connected: undefined;
    hintsLost: undefined;
    caughtUp: undefined;
  }>();
  private readonly peers = new Emitter<{ message: ChatMessage }>();
  private readonly hints = new SyncHints((table, operation) => {
    const change = { operation: OPERATION_WORDS[operation], timestamp: Date.now() };
    this.windows.send('onRealtimeChange', { table, ...change });
    if (table === 'analytics_jobs') this.windows.send('onAnalyticsJobUpdated', change);
  });
  private readonly outlets = {
    send: this.windows.send,
    hint: this.hints.note.bind(this.hints),
    notify: (message: ChatMessage) => this.peers.emit('message', message),
  };

  /** Returns normally when the first attempt fails. May be called again while connected. */
  async initialize(mainWindow: DesktopWindow): Promise<void> {
    this.dropConnection();
    const userId = mainSdkService.getUserId();
    if (userId !== this.session?.userId) {
      this.session?.chat.events.close();
      this.session = userId ? { userId, chat: openIncomingChat(userId, this.outlets) } : null;
      this.connectionState = STARTING;
    }
    this.windows.attach(mainWindow);
    await this.connect();
  }

  /** A window's chat runtime has started. */
  registerRenderer(window: DesktopWindow, lease: string): RealtimeConnection {
    this.windows.registerRuntime(window, lease);
    // The connection waits until the first screen is there.
    const isStillToCome = !this.session && mainSdkService.getUserId() !== null;
    return isStillToCome ? STARTING : this.connectionState;
  }

  onSyncHint(listener: SyncHintListener): Release {
    return this.hints.onSyncHint(listener);
  }

  onConnected(listener: () => void): Release {
    return this.link.on('connected', listener);
  }

  /** The link is back, but the broker has forgotten what it kept for us, as after its restart. */
  onHintsLost(listener: () => void): Release {
    return this.link.on('hintsLost', listener);
  }

  /** Every message that the server has is in the mirror. */
  onCaughtUp(listener: () => void): Release {
    return this.link.on('caughtUp', listener);
  }

  /** Once for each live message of somebody else, and once for what piled up in a chat. */
  onMessageFromPeer(listener: (message: ChatMessage) => void): Release {
    return this.peers.on('message', listener);
  }

  getConnectionState(): RealtimeConnection {
    return this.connectionState;
  }

  /** The windows' retry button. */
  async reconnect(): Promise<void> {
    logger.info('[MqttRealtime] Manual reconnect requested');
    this.dropConnection();
    await this.connect();
  }

  /**
   * After sleep or an outage a link that looks alive can be dead, and its own checks take up to two
   * minutes to find out. The broker keeps what it has for us, so a new one costs nothing.
   */
  resume(): void {
    if (!this.session) return;
    drainQueues();
    this.endConnection();
    void this.connect();
  }

  cleanup(): void {
    logger.info('[MqttRealtime] Cleaning up…');
    this.dropConnection();
    this.hints.clear();
    this.session?.chat.events.close();
    this.session = null;
    this.connectionState = { status: 'disconnected', reason: 'auth_required' };
    chatPresenceService.stop();
    this.windows.clear();
  }

  private dropConnection(): void {
    this.endConnection();
    this.reconnection.forgetFailures();
  }

  private endConnection(): void {
    this.connectionGeneration += 1;
    this.reconnection.cancel();
    this.endClient();
  }

  private async connect(): Promise<void> {
    const generation = this.connectionGeneration;
    const credentials = await fetchCredentials((context, error) =>
      this.noteLifecycleFailure(context, error),
    );
    // The package is large, and its client loads the transports at the first connection.
    await heavyTurn();
    const { connect } = await import('mqtt');
    await heavyTurn();
    if (generation !== this.connectionGeneration || !this.session) return;
    if (credentials) this.open(connect, credentials, this.session);
    else this.reconnection.schedule();
  }

  private open(
    connect: typeof import('mqtt').connect,
    credentials: BrokerCredentials,
    session: Session,
  ): void {
    const { userId, chat } = session;
    const client = connect(credentials.url, {
      username: credentials.username,
      password: credentials.password,
      keepalive: credentials.keepalive,
      // The broker keeps what was published while this installation was away.
      clean: false,
      clientId: clientIdFor(userId),
      reconnectPeriod: 0,
      // Its 65,536 ready-made packet ids take 20 ms to build, and we hardly send any.
      writeCache: false,
    });
    this.client = client;
    const current = () => client === this.client;
    client.handleMessage = pacedMessages(current);

    client.on('connect', ({ sessionPresent }) => {
      if (!current()) return;
      this.reconnection.forgetFailures();
      this.connectionState = { status: 'connected' };
      this.windows.send('onRealtimeConnected');
      this.subscribeToTopics(TOPICS.map((topic) => `quorvandel/users/${userId}/${topic}`));
      // Synchronously, before a live event can raise the cursor that it starts from.
      void chat.events.syncMissedChatEvents().then((isComplete) => {
        if (isComplete && current()) this.link.emit('caughtUp', undefined);
      });
      drainQueues();
      this.link.emit('connected', undefined);
      if (session.wasConnected && !sessionPresent) this.link.emit('hintsLost', undefined);
      session.wasConnected = true;
    });
    client.on('message', (topic, body) => {
      if (current()) this.handleBody(topic, body, chat);
    });
    client.on('error', (error) => {
      if (current() && !this.noteLifecycleFailure('Connection failed', error))
        logger.error('[MqttRealtime] Connection failed:', error);
    });
    client.on('close', () => {
      if (!current()) return;
      this.endClient();
      this.reconnection.schedule();
    });
  }

  private handleBody(topic: string, body: Buffer, chat: IncomingChat): void {
    try {
      const message = parseJson(body.toString('utf8'));
      if (isRecord(message)) routeMessage(topic, message, { ...this.outlets, chat });
      else logger.warn('[MqttRealtime] Dropped an unreadable message on', topic);
    } catch (error) {
      logger.warn('[MqttRealtime] Dropped a message that could not be handled:', error);
    }
  }

  private subscribeToTopics(topics: readonly string[]): void {
    const { client } = this;
    for (const topic of topics) {
      client?.subscribe(topic, { qos: 1 }, (error) => {
        if (client !== this.client) return;
        if (!error) logger.info(`[MqttRealtime] Subscribed to ${topic}`);
        else if (!this.noteLifecycleFailure(`Failed to subscribe to ${topic}`, error))
          logger.error(`[MqttRealtime] Failed to subscribe to ${topic}:`, error);
      });
    }
  }

  /** A laptop going to sleep is not a bug: a warning, and true when this was such a failure. */
  private noteLifecycleFailure(context: string, error: unknown): boolean {
    if (!isConnectionLifecycleError(error)) return false;
    const message = failureText(error);
    logger.warn(`[MqttRealtime] ${context} (link dropped, reconnecting):`, message);
    addBreadcrumb({ category: 'mqtt', level: 'warning', message: `${context}: ${message}` });
    return true;
  }

  /** Taken out of the service first, so that its close doesn't count as a lost connection. */
  private endClient(): void {
    const client = this.client;
    this.client = null;
    client?.end(true);
  }
}

/** The server is reachable again: edits needn't wait for their own next attempt. */
function drainQueues(): void {
  void mainSdkService.drainOutbox('reconnect');
  void drainChatQueue();
  drainSideQueues();
}

/** The same for one installation and user, so that the broker knows its session again. */
function clientIdFor(userId: string): string {
  const place = sha256(desktop().app.userData).slice(0, 12);
  return `desktop-${userId}-${place}`;
}

let service: MqttRealtimeService | null = null;

export function getMqttRealtimeService(): MqttRealtimeService {
  service ??= new MqttRealtimeService();
  return service;
}
