const forwardSlashes = (path: string): string => path.replaceAll('\\', '/');

/**
 * How a stack frame names its file: by its path within the application, and any other file by its
 * name alone, since the folders often hold the user's name. Addresses and Node's own modules stay.
 */
export function reportedFile(filename: string, root: string): string {
  if (/^(?!file:)\w{2,}:/.test(filename)) return filename;
  const [file, folder] = [forwardSlashes(filename), `${forwardSlashes(root)}/`];
  if (file.startsWith(folder)) return `app:///${file.slice(folder.length)}`;
  return file.slice(file.lastIndexOf('/') + 1);
}
