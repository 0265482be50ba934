/*
 * Collects the handler modules, creates one handler from each and registers its requests. The glob
 * loads the modules eagerly, so a new file that fits the pattern is served without being listed
 * anywhere.
 */
import { BaseIpcHandler } from './base-ipc-handler';

type HandlerFiles = Readonly<Record<string, Readonly<Record<string, unknown>>>>;

const handlerFiles: HandlerFiles = import.meta.glob<Record<string, unknown>>('./*/*.handler.ts', {
  eager: true,
});

/**
 * `BaseIpcHandler` itself does not pass, because its prototype is no instance of it; only
 * subclasses do.
 */
const isHandlerClass = (value: unknown): value is new () => BaseIpcHandler =>
  typeof value === 'function' && value.prototype instanceof BaseIpcHandler;

/** Registers the handler class that each `<area>/<name>.handler.ts` exports. */
export function registerIpcHandlers(files = handlerFiles): void {
  const servedBy = new Map<string, string>();
  for (const [file, exports] of Object.entries(files)) {
    const [Handler, another] = Object.values(exports).filter(isHandlerClass);
    if (!Handler || another) throw new Error(`${file} must export exactly one handler class`);
    const handler = new Handler();
    // This handler's names are checked before it registers, but handlers of earlier files are
    // already registered when a duplicate throws.
    for (const name of Object.keys(handler.requests)) {
      const other = servedBy.get(name);
      if (other) throw new Error(`"${name}" is served by both ${other} and ${file}`);
      servedBy.set(name, file);
    }
    handler.registerHandlers();
  }
}
