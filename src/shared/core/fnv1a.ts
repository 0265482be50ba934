export const FNV_BASIS = 0x811c9dc5;

/** 32-bit FNV-1a over the text's code units, as 8 hexadecimal digits. */
export function fnv1a(text: string, basis = FNV_BASIS): string {
  let hash = basis;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 16_777_619);
  return (hash >>> 0).toString(16).padStart(8, '0');
}
