/*
 * Connects to the message broker with credentials fetched over HTTP and records what arrives.
 * Tests wait for start, then read heard, which grows in order of arrival, and close the link at
 * the end.
 */
import { connectAsync, type IClientOptions, type MqttClient } from 'mqtt';
import type { TestClient } from './client';

export interface Heard {
  readonly event: string;
  readonly body: unknown;
}

export const connect = async (client: TestClient, options: IClientOptions = {}) => {
  const { url, username, password } = (await client.get('/api/v2/mqtt/credentials')).body;
  // A period of 0 turns off automatic reconnecting, so a dropped link stays down; the caller's
  // options come last and may override this.
  return connectAsync(String(url), {
    username: String(username),
    password: String(password),
    reconnectPeriod: 0,
    ...options,
  });
};

/** Listens to one person's topics as the workstation does. */
export class Subscriber {
  readonly heard: Heard[] = [];

  private constructor(private readonly link: MqttClient) {
    // Listening begins before start subscribes, so no early message is missed.
    link.on('message', (topic, payload) => {
      // The event is the fourth part of the topic, after the prefix, "users" and the user name.
      this.heard.push({ event: topic.split('/')[3] ?? '', body: JSON.parse(payload.toString()) });
    });
  }

  static async start(client: TestClient, options?: IClientOptions): Promise<Subscriber> {
    const link = await connect(client, options);
    const subscriber = new Subscriber(link);
    await link.subscribeAsync(`quorvandel/users/${link.options.username}/#`, { qos: 1 });
    return subscriber;
  }

  async close(): Promise<void> {
    await this.link.endAsync();
  }
}
