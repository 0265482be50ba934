/*
 * Works out which installed packages a built bundle needs when it runs, and which of their files
 * to ship. The bundle's `.js` files are searched for imports, and from those a depth-first walk
 * follows each package's own `package.json`, looking folders up much as Node.js does. The filter
 * at the end is separate: it judges one path at a time while a package's folder is copied.
 */
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { isBuiltin } from 'node:module';
import { basename, dirname, join, relative } from 'node:path';
import { asRecord } from '@shared/core/guards';

/** Loaded through `createRequire`, so no import in the bundle names it. */
const REQUIRED_AT_RUNTIME = ['@napi-rs/keyring'];

/** Large, and listed as dependencies although they only run during a build. */
const BUILD_TOOLS = ['prebuild-install', '@sentry/bundler-plugins'];

/**
 * Static imports count only at the start of a line, `import("x")` anywhere. The first character
 * rules out relative paths such as `./x`.
 */
const IMPORT = /(?:^import (?:.* from )?|\bimport\()"([@\w][^"]*)"/gm;

const packageOf = (specifier: string) =>
  specifier.split('/', specifier.startsWith('@') ? 2 : 1).join('/');

/** The folders, relative to `root`, of every package that a bundle imports, directly or not. */
export function runtimePackages(root: string, bundle: string): string[] {
  const found = new Set<string>();
  const visit = (name: string, from: string, isOptional = false) => {
    const folder = findPackage(name, from, root);
    if (!folder && !isOptional) throw new Error(`${name} is not installed`);
    // Stopping at a folder already found also ends dependency cycles. A build tool is left out
    // before its own dependencies are read.
    if (!folder || found.has(folder) || BUILD_TOOLS.includes(name)) return;
    found.add(folder);
    const description = asRecord(JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')));
    const names = (field: string) => Object.keys(asRecord(description[field]));
    const optionalPeers = names('peerDependenciesMeta');
    // Required peers are followed but may be absent without an error; peers marked in
    // `peerDependenciesMeta` aren't followed at all.
    const peers = names('peerDependencies').filter((peer) => !optionalPeers.includes(peer));
    const optional = [...names('optionalDependencies'), ...peers];
    for (const each of [...names('dependencies'), ...optional]) {
      if (!each.startsWith('@types/')) visit(each, folder, optional.includes(each));
    }
  };
  const imported = externalImports(join(root, bundle)).map(packageOf);
  for (const name of [...imported, ...REQUIRED_AT_RUNTIME]) visit(name, root);
  return [...found].map((folder) => relative(root, folder));
}

export function externalImports(folder: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.js'))
    .flatMap((file) => [...readFileSync(join(folder, file), 'utf8').matchAll(IMPORT)])
    .flatMap(([, name]) => (name && !isBuiltin(name) ? [name] : []));
}

function findPackage(name: string, from: string, root: string): string | null {
  // The nearest copy wins, so two versions of a package can both be listed. `from` must be `root`
  // or lie below it, as only reaching `root` ends the climb.
  const folder = join(from, 'node_modules', name);
  if (existsSync(join(folder, 'package.json'))) return folder;
  return from === root ? null : findPackage(name, dirname(from), root);
}

/** Nested packages are listed on their own; the rest is tests and what a compiler left behind. */
const UNNEEDED_FOLDER = /^(node_modules|tests?|__tests__|examples?|obj|obj\.target|\..*)$/;
const RUNTIME_FILE = /\.([cm]?js|json|wasm|node|dll|dylib|so(\.\d+)*)$|^(licen[cs]e|notice)/i;

export function isNeededAtRuntime(packageFolder: string, path: string): boolean {
  // The package's own folder passes whatever its name, or nothing in it would be copied.
  if (path === packageFolder) return true;
  const name = basename(path);
  if (statSync(path).isDirectory()) return !UNNEEDED_FOLDER.test(name);
  return RUNTIME_FILE.test(name) && !/^test_|\.test\./.test(name);
}
