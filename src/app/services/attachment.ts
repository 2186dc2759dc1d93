/** One file of a record. */
export interface Attachment {
  /** Null until the file is uploaded. */
  id: number | null;
  name: string;
  /** Without the dot. */
  ext: string;
  /** What the screen shows or plays. */
  src?: string;
  /** Where the file lies on the phone. */
  path?: string;
  /** A small picture as a data address. */
  base64?: string;
  thumbnail_base64?: string;
  sourcefrom?: 'Camera' | 'Library' | 'compressVideo' | 'Voice';
}

/** The lists of files in a reply, wherever they stand. */
export function filesIn(reply: unknown): Attachment[][] {
  if (!reply || typeof reply !== 'object') return [];
  return Object.entries(reply).flatMap(([name, value]) => (Array.isArray(value) && /^attachments?$/.test(name) ? [value] : filesIn(value)));
}

/** The kind of record a file belongs to, as the server names it: "wo", "request", "asset" … */
export type AttachmentOwnerKind = string;

/** The discussion to which a picture or a recording is sent as a message. */
export const DISCUSSION: AttachmentOwnerKind = 'discussion';

/** The files of these kinds lie at a customer's address: see `customUrl`. */
export const CUSTOMISED = [
  'technical',
  'library',
  'standard',
  'installation',
  'lf_installation',
  'lf_project',
  'lf_purchase',
  'lf_arrival',
  'lf_acceptance',
  'op_changes',
  'op_scrap',
];

const kinds = {
  image: ['png', 'jpeg', 'jpg', 'image'],
  audio: ['wav', 'mp3', 'm4a', 'audio', 'aac', 'weba', 'ogg'],
  video: ['mp4', 'mov', 'video', 'webm'],
  pdf: ['pdf'],
};
export type MediaKind = keyof typeof kinds;

/** How a file can be shown inside the app; nothing for those that another program opens. */
export function mediaKind(ext: string): MediaKind | undefined {
  const wanted = String(ext).toLowerCase();
  return (Object.keys(kinds) as MediaKind[]).find((kind) => kinds[kind].includes(wanted));
}

const mimeTypes: Record<string, string> = {
  txt: 'text/plain',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  doc: 'application/msword',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  ppt: 'application/vnd.ms-powerpoint',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  xls: 'application/vnd.ms-excel',
  pdf: 'application/pdf',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  wav: 'audio/wav',
  aac: 'audio/aac',
  weba: 'audio/webm',
  webm: 'video/webm',
  ogg: 'audio/ogg',
};
export const getFileMimeType = (ext: string): string => mimeTypes[ext.toLowerCase()] ?? `application/${ext}`;
/** The extension for content of a type, such as "audio/webm;codecs=opus". */
export function extensionFor(type: string): string {
  const [mime] = type.split(';');
  return Object.keys(mimeTypes).find((ext) => mimeTypes[ext] === mime) ?? mime.split('/')[1] ?? '';
}
