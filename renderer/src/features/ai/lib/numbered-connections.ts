import type { AiConnection } from '@shared/ai/records';

/** Tells two connections of one provider apart. Revoked ones count, so no number ever changes. */
export function numberedConnections(connections: readonly AiConnection[]): AiConnection[] {
  const counts = new Map<string, number>();
  return connections.map((connection) => {
    const number = (counts.get(connection.provider) ?? 0) + 1;
    counts.set(connection.provider, number);
    const isNumbered = number > 1 && connection.provider !== 'integrated';
    return isNumbered ? { ...connection, name: `${connection.name} ${number}` } : connection;
  });
}
