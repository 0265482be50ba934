let latest = Promise.resolve();

/** Resolves once the browser has taken every file that was sent to a page. */
export const filesDelivered = (): Promise<void> => latest;

/** Of one connection, which delivers in order. */
export function followDelivery(delivery: Promise<void>): void {
  latest = delivery;
}
