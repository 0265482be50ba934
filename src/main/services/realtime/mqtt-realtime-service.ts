import { createHash } from 'node:crypto';
import { failureText } from '@shared/core/failure-text';
import { isRecord, parseJson } from '@shared/core/guards';
import { isConnectionLifecycleError } from '@shared/sdk/transport-noise';
import { connect, type MqttClient } from 'mqtt';
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import type { DesktopWindow } from '../../platform/desktop';
import { drainChatQueue } from '../chat/outbox/current-queue';
import { chatPresenceService } from '../chat/presence-service';
import { addBreadcrumb } from '../performance/telemetry';
import { mainSdkService } from '../sdk/main-sdk-service';
import { EscalationGate } from '../sync/escalation-gate';
import { drainSideQueues } from '../sync/side-queues';
import { AttachedWindows } from './attached-windows';
import { type BrokerCredentials, fetchCredentials } from './broker-credentials';
import { computeMqttReconnectDelay } from './reconnect-delay';
import { type SyncHintListener, SyncHints } from './sync-hints';
import { type RouterTargets, routeMessage } from './topic-router';

const MAX_RECONNECT_ATTEMPTS = 8;
const OFFLINE_RECHECK_MS = 5_000;
const OUTAGE = { minFailures: 10, minDurationMs: 15 * 60_000 };
const MQTT_CHANNEL_DEAD_MESSAGE =
  '[MqttRealtime] The realtime channel has been down for an extended period';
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

export type ConnectionState =
  | { readonly status: 'connected' }
  | { readonly status: 'disconnected'; readonly reason?: string }
  | { readonly status: 'reconnecting'; readonly attempt: number; readonly maxAttempts: number };

/** The one connection to the server's broker: hints that something changed elsewhere. */
export class MqttRealtimeService {
  private client: MqttClient | null = null;
  private userId: string | null = null;
  private connectionState: ConnectionState = { status: 'disconnected' };
  /** Moves with every manual reconnect and clean-up: work of an earlier connection is stale. */
  private connectionGeneration = 0;
  private reconnectTimer: NodeJS.Timeout | undefined;
  private reconnectAttempts = 0;
  private hasGivenUp = false;
  private isIntentionalClose = true;
  private readonly reconnectHealth = new EscalationGate(OUTAGE);
  private readonly windows = new AttachedWindows((window) => {
    this.runtimeLeases.delete(window.page.id);
    this.chatTabActive.delete(window.page.id);
    chatPresenceService.unregister(window);
  });
  /** By page id, the chat runtime that runs there. */
  private readonly runtimeLeases = new Map<number, string>();
  /** The pages whose active tab is a chat. */
  private readonly chatTabActive = new Set<number>();
  private readonly hints = new SyncHints((table, operation) => {
    const change = { operation: OPERATION_WORDS[operation], timestamp: Date.now() };
    this.sendToRenderer('realtime:change', { table, ...change });
    if (table === 'analytics_jobs') this.sendToRenderer('analytics:job:updated', change);
  });
  private readonly targets: RouterTargets = {
    send: (event, payload) => this.sendToRenderer(event, payload),
    hint: (table, operation) => this.hints.note(table, operation),
  };

  async initialize(mainWindow: DesktopWindow): Promise<void> {
    this.connectionGeneration += 1;
    this.clearReconnectTimer();
    this.userId = mainSdkService.getUserId();
    this.isIntentionalClose = false;
    this.attachWindow(mainWindow);
    await this.connect();
  }

  attachWindow(window: DesktopWindow): void {
    this.windows.attach(window);
    chatPresenceService.register(window);
  }

  /** A window's chat runtime has started. */
  registerRenderer(window: DesktopWindow, lease: string): ConnectionState {
    this.runtimeLeases.set(window.page.id, lease);
    this.attachWindow(window);
    return this.getConnectionState();
  }

  /** A reloaded page may register before its predecessor's release arrives, hence the lease. */
  unregisterRenderer({ page }: DesktopWindow, lease: string): void {
    if (this.runtimeLeases.get(page.id) !== lease) return;
    this.runtimeLeases.delete(page.id);
    this.chatTabActive.delete(page.id);
  }

  setChatTabActive({ page }: DesktopWindow, isActive: boolean): void {
    if (isActive) this.chatTabActive.add(page.id);
    else this.chatTabActive.delete(page.id);
  }

  isChatTabActive({ page }: DesktopWindow): boolean {
    return this.chatTabActive.has(page.id);
  }

  detachWindow(window: DesktopWindow): void {
    this.windows.detach(window);
  }

  onSyncHint(listener: SyncHintListener): () => void {
    return this.hints.onSyncHint(listener);
  }

  getConnectionState(): ConnectionState {
    return { ...this.connectionState };
  }

  /** The windows' retry button. */
  async reconnect(): Promise<void> {
    this.connectionGeneration += 1;
    this.clearReconnectTimer();
    logger.info('[MqttRealtime] Manual reconnect requested');
    this.forgetFailures();
    this.isIntentionalClose = false;
    this.endClient();
    await this.connect();
  }

  cleanup(): void {
    this.connectionGeneration += 1;
    this.clearReconnectTimer();
    logger.info('[MqttRealtime] Cleaning up…');
    this.isIntentionalClose = true;
    this.forgetFailures();
    this.hints.clear();
    this.endClient();
    this.connectionState = { status: 'disconnected', reason: 'auth_required' };
    chatPresenceService.stop();
    this.windows.clear();
    this.userId = null;
  }

  sendToRenderer(event: string, payload?: unknown): void {
    this.connectionState = stateAfter(event, payload) ?? this.connectionState;
    this.windows.send(event, payload);
  }

  private async connect(): Promise<void> {
    const generation = this.connectionGeneration;
    const credentials = await fetchCredentials((context, error) =>
      this.noteLifecycleFailure(context, error),
    );
    if (generation !== this.connectionGeneration || this.isIntentionalClose) return;
    if (!credentials || !this.userId) return this.scheduleReconnect();
    this.open(credentials, this.userId, generation);
  }

  private open(credentials: BrokerCredentials, userId: string, generation: number): void {
    this.endClient();
    const client = connect(credentials.url, {
      username: credentials.username,
      password: credentials.password,
      keepalive: credentials.keepalive,
      // The broker keeps what was published while this installation was away.
      clean: false,
      clientId: clientIdFor(userId),
      reconnectPeriod: 0,
    });
    this.client = client;
    const current = () => client === this.client && generation === this.connectionGeneration;

    client.on('connect', () => {
      if (!current()) return;
      this.forgetFailures();
      this.sendToRenderer('realtime:connected');
      this.subscribeToTopics(TOPICS.map((topic) => `quorvandel/users/${userId}/${topic}`));
      // The way to the server is open again: edits needn't wait for their own next attempt.
      void mainSdkService.drainOutbox('reconnect');
      void drainChatQueue();
      drainSideQueues();
    });
    client.on('message', (topic, body) => {
      if (current()) this.handleBody(topic, body);
    });
    client.on('error', (error) => {
      if (current() && !this.noteLifecycleFailure('Connection failed', error))
        logger.error('[MqttRealtime] Connection failed:', error);
    });
    client.on('close', () => {
      if (!current()) return;
      this.endClient();
      this.scheduleReconnect();
    });
  }

  private handleBody(topic: string, body: Buffer): void {
    try {
      const message = parseJson(body.toString('utf8'));
      if (isRecord(message)) routeMessage(topic, message, this.targets);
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

  private scheduleReconnect(): void {
    if (this.isIntentionalClose || this.reconnectTimer) return;
    if (!desktop().networkOnline()) {
      logger.info('[MqttRealtime] Network offline, waiting for connectivity');
      const attempts = this.reconnectAttempts;
      this.sendToRenderer('realtime:disconnected', { reason: 'network_offline', attempts });
      this.armReconnect(OFFLINE_RECHECK_MS, () => this.scheduleReconnect());
      return;
    }
    this.reconnectAttempts += 1;
    const attempt = this.reconnectAttempts;
    if (this.reconnectHealth.noteFailure()) this.escalate();
    if (attempt >= MAX_RECONNECT_ATTEMPTS && !this.hasGivenUp) {
      logger.warn(`[MqttRealtime] Switching to slow reconnect after ${attempt} failed attempts`);
      this.hasGivenUp = true;
      this.sendToRenderer('realtime:disconnected', {
        reason: 'reconnecting_slowly',
        attempts: attempt,
      });
    }
    const delay = computeMqttReconnectDelay(attempt, this.hasGivenUp);
    logger.info(`[MqttRealtime] Reconnecting in ${delay}ms (attempt ${attempt})`);
    this.sendToRenderer('realtime:reconnecting', {
      attempt,
      delay,
      maxAttempts: MAX_RECONNECT_ATTEMPTS,
    });
    this.armReconnect(delay, () => void this.connect());
  }

  private escalate(): void {
    const { failures, durationMinutes } = this.reconnectHealth.snapshot();
    addBreadcrumb({
      category: 'mqtt',
      level: 'error',
      message: 'Realtime reconnect escalation',
      data: { failedAttempts: failures, downForMinutes: durationMinutes },
    });
    logger.error(MQTT_CHANNEL_DEAD_MESSAGE);
  }

  /** A laptop going to sleep is no defect: a warning, and true when this was such a failure. */
  private noteLifecycleFailure(context: string, error: unknown): boolean {
    if (!isConnectionLifecycleError(error)) return false;
    const message = failureText(error);
    logger.warn(`[MqttRealtime] ${context} (link dropped, reconnecting):`, message);
    addBreadcrumb({ category: 'mqtt', level: 'warning', message: `${context}: ${message}` });
    return true;
  }

  private forgetFailures(): void {
    this.reconnectAttempts = 0;
    this.reconnectHealth.noteSuccess();
    this.hasGivenUp = false;
  }

  private armReconnect(delay: number, action: () => void): void {
    this.reconnectTimer = setTimeout(() => {
      this.reconnectTimer = undefined;
      action();
    }, delay);
    this.reconnectTimer.unref();
  }

  private clearReconnectTimer(): void {
    clearTimeout(this.reconnectTimer);
    this.reconnectTimer = undefined;
  }

  /** Taken out of the service first, so that its close doesn't count as a lost connection. */
  private endClient(): void {
    const client = this.client;
    this.client = null;
    client?.end(true);
  }
}

function stateAfter(event: string, payload: unknown): ConnectionState | null {
  const { reason, attempt, maxAttempts } = isRecord(payload) ? payload : {};
  if (event === 'realtime:connected') return { status: 'connected' };
  if (event === 'realtime:disconnected')
    return { status: 'disconnected', ...(typeof reason === 'string' && { reason }) };
  if (event !== 'realtime:reconnecting') return null;
  return {
    status: 'reconnecting',
    attempt: typeof attempt === 'number' ? attempt : 0,
    maxAttempts: typeof maxAttempts === 'number' ? maxAttempts : 0,
  };
}

/** The same for one installation and user, so that the broker knows its session again. */
function clientIdFor(userId: string): string {
  const place = createHash('sha256').update(desktop().app.userData).digest('hex').slice(0, 12);
  return `desktop-${userId}-${place}`;
}

let service: MqttRealtimeService | null = null;

export function getMqttRealtimeService(): MqttRealtimeService {
  service ??= new MqttRealtimeService();
  return service;
}
