import { cpSync } from 'node:fs';
import { chmod, copyFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { iconName, nodeName } from '@main/platform/installation/layout';
import { platformIcon } from './platform-icon';
import { isNeededAtRuntime, runtimePackages } from './runtime-packages';
import { type ReleaseFiles, type ReleaseOptions, writeRelease } from './write-release';

/** Everything else in `out/` is the demo, the benches and their like. */
const SHIPPED = ['out/main', 'out/bridge', 'out/login', 'out/renderer', 'resources'];

/** Packages what was last built in `root`, with the Node.js that its native modules were made for. */
export function packageApplication({
  root,
  ...release
}: ReleaseOptions & { readonly root: string }): Promise<ReleaseFiles> {
  return writeRelease(release, async (target) => {
    const copy = (folder: string, filter: (path: string) => boolean) =>
      cpSync(join(root, folder), join(target, folder), {
        recursive: true,
        dereference: true,
        filter,
      });
    for (const folder of SHIPPED) copy(folder, (path) => !path.endsWith('.map'));
    for (const folder of runtimePackages(root, 'out/main')) {
      copy(folder, (path) => isNeededAtRuntime(join(root, folder), path));
    }
    const node = join(target, nodeName(process.platform));
    await copyFile(process.execPath, node);
    await chmod(node, 0o755);
    const icon = await platformIcon(join(root, 'brand', release.flavorId, 'icon.png'));
    await writeFile(join(target, iconName(process.platform)), icon);
  });
}
