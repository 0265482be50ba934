/** The version 5 UUID of RFC 4122: the same for a namespace and a name on every machine. */
export async function derivedId(namespace: string, name: string): Promise<string> {
  const namespaceBytes = (namespace.match(/[\da-f]{2}/gi) ?? []).map((pair) => parseInt(pair, 16));
  const input = Uint8Array.from([...namespaceBytes, ...new TextEncoder().encode(name)]);
  const digest = new DataView(await crypto.subtle.digest('SHA-1', input), 0, 16);
  digest.setUint8(6, (digest.getUint8(6) & 0x0f) | 0x50);
  digest.setUint8(8, (digest.getUint8(8) & 0x3f) | 0x80);
  const hex = [0, 8].map((at) => digest.getBigUint64(at).toString(16).padStart(16, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
