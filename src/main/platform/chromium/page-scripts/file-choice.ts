// Scripts that open the browser's native file dialogs over a page. They run beside it and are
// sent there as text: each uses nothing from outside itself.

/** Returns the chosen files, or none. */
export function chooseFiles(accept: string, multiple: boolean): Promise<File[]> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  input.multiple = multiple;
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]));
    input.addEventListener('cancel', () => resolve([]));
    input.click();
  });
}

/** Offers an empty file for saving; returns the address by which the browser will name it. */
export function offerFile(name: string): string {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([]));
  link.download = name;
  link.click();
  return link.href;
}
