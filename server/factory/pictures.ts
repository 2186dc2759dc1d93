import { readFileSync } from 'node:fs';
import { Bytes } from '../store';

class Picture extends Bytes {
  /** For lists, which carry their pictures with them. */
  readonly address = `data:${this.type};base64,${this.content.toString('base64')}`;
}

const read = (name: string) => new Picture(readFileSync(new URL(`./photos/${name}.jpg`, import.meta.url)), 'image/jpeg');
const pictures = { machine: read('machine'), pump: read('pump'), vehicle: read('vehicle'), part: read('part'), gauge: read('gauge') };

/** One of the factory's pictures; the gauge for a name that it does not know. */
export const picture = (name: string): Picture => pictures[name.replace(/\.\w+$/, '') as keyof typeof pictures] ?? pictures.gauge;
