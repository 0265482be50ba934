import { connectAsync, type IClientOptions, type MqttClient } from 'mqtt';
import type { TestClient } from './client';

export interface Heard {
  readonly event: string;
  // biome-ignore lint/suspicious/noExplicitAny: bodies of every topic pass through here
  readonly body: any;
}

/** Listens to one person's topics as the workstation does. */
export class Subscriber {
  readonly heard: Heard[] = [];

  private constructor(private readonly link: MqttClient) {
    link.on('message', (topic, payload) => {
      this.heard.push({ event: topic.split('/')[3] ?? '', body: JSON.parse(payload.toString()) });
    });
  }

  static async connect(client: TestClient, options: IClientOptions = {}): Promise<Subscriber> {
    const { url, username, password } = (await client.get('/api/v2/mqtt/credentials')).body;
    const link = await connectAsync(url, {
      username,
      password,
      reconnectPeriod: 0,
      ...options,
    });
    const subscriber = new Subscriber(link);
    await link.subscribeAsync(`quorvandel/users/${username}/#`, { qos: 1 });
    return subscriber;
  }

  async close(): Promise<void> {
    await this.link.endAsync();
  }
}
