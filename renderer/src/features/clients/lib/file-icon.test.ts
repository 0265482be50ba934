/*
 * Checks that the kind of media decides before the format of a document does, whatever the case or
 * surrounding spaces.
 */
import { expect, it } from 'vitest';
import { fileIcon } from './file-icon';

// The spreadsheet type also contains "document", so the order of the refinements matters.
it.each([
  [null, 'file'],
  ['text/plain', 'file'],
  ['application/PDF', 'file-pdf'],
  ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'file-xls'],
  ['application/vnd.openxmlformats-officedocument.presentationml.presentation', 'file-doc'],
  ['application/msword', 'file-doc'],
  ['image/x-document', 'file-image'],
  ['Video/x-pdf', 'file-video'],
  [' audio/ogg ', 'file-audio'],
])('draws a file of type %s as %s', (type, icon) => {
  expect(fileIcon(type)).toBe(icon);
});
