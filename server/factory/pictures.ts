import { readFileSync } from 'node:fs';

export interface Picture {
  content: Buffer;
  type: string;
  /** For lists, which carry their pictures with them. */
  address: string;
}

function read(name: string): Picture {
  const content = readFileSync(new URL(`./photos/${name}.jpg`, import.meta.url));
  return { content, type: 'image/jpeg', address: `data:image/jpeg;base64,${content.toString('base64')}` };
}
const pictures = { machine: read('machine'), pump: read('pump'), vehicle: read('vehicle'), part: read('part'), gauge: read('gauge') };

/** One of the factory's pictures; the gauge for a name that it does not know. */
export const picture = (name: string): Picture => pictures[name.replace(/\.\w+$/, '') as keyof typeof pictures] ?? pictures.gauge;
