/*
 * Adds one drawn JPEG per brand, owned by the owner, under the id that the image addresses of
 * packaged foods contain.
 */
import type { DataContext } from '../data/demo-data';
import { packet } from '../media/drawings';
import { jpegOf } from '../media/rendering';
import { PACKET_PICTURES } from './food-catalogue';

export function fill({ addFile, people }: DataContext): void {
  for (const { id, hue } of PACKET_PICTURES) {
    addFile({
      id,
      ownerId: people.owner.id,
      name: 'packet.jpg',
      type: 'image/jpeg',
      // Passed as a function, so the picture is rendered when the bytes are asked for and not
      // while filling.
      bytes: () => jpegOf(packet(hue)),
    });
  }
}
