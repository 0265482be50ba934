/**
 * Runs one task at a time. All calls made during a run share the next run, which therefore sees
 * everything that existed when they were made.
 */
export class CoalescingRunner<T> {
  private running: Promise<T> | null = null;
  private next: Promise<T> | null = null;

  take(task: () => Promise<T>): Promise<T> {
    if (this.next) return this.next;
    if (!this.running) return this.start(task);
    this.next = this.running
      .catch(() => undefined)
      .then(() => {
        this.next = null;
        return this.start(task);
      });
    return this.next;
  }

  private start(task: () => Promise<T>): Promise<T> {
    this.running = task().finally(() => {
      this.running = null;
    });
    return this.running;
  }
}
