import type { MqttClient } from 'mqtt';

const TURN_MS = 5;

/**
 * The broker's client takes a message only when `next` is called for the one before. After a night they
 * come by the hundred, and each writes to the mirror, so the windows are served in between.
 */
export function pacedMessages(isOpen: () => boolean): MqttClient['handleMessage'] {
  let turnBegan = performance.now();
  return (_packet, next) => {
    if (performance.now() - turnBegan < TURN_MS) return next();
    setImmediate(() => {
      turnBegan = performance.now();
      if (isOpen()) next();
    });
  };
}
