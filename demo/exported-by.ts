/** One named export of each module that a glob found. A module without it is an error. */
export function exportedBy<Name extends string, Value>(
  modules: Readonly<Record<string, { readonly [Key in Name]?: Value }>>,
  name: Name,
): readonly Value[] {
  return Object.entries(modules).map(([path, module]) => {
    const value = module[name];
    if (value === undefined) throw new Error(`${path} must export "${name}"`);
    return value;
  });
}
