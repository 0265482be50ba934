import nodeModule from 'node:module';
import { join } from 'node:path';

/**
 * The next start then reads what this one has compiled. It lies within the release, which is removed
 * as a whole. Node.js can do this from 22.1 on.
 */
export function keepCompiledCode(root: string): void {
  if ('enableCompileCache' in nodeModule && typeof nodeModule.enableCompileCache === 'function')
    nodeModule.enableCompileCache(join(root, 'out/compiled'));
}
