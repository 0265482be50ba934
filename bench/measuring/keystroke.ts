/** Runs in the page: from the input event until the field is laid out again. */
export async function timeKeystroke(field: HTMLInputElement, text: string): Promise<number> {
  await new Promise((resolve) => setTimeout(resolve, 50));
  field.select();
  const start = performance.now();
  document.execCommand('insertText', false, text);
  await Promise.resolve();
  if (!field.offsetWidth || field.value !== text)
    throw new Error('The field did not take the text');
  return performance.now() - start;
}
