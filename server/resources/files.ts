/*
 * Keeps uploaded files as rows in the factory's shared list and serves them back, along with the
 * pictures of records and pages made on request. An upload adds a row that holds both its details
 * and its bytes; download and delete find that row again by its id. When a row has no uploaded
 * bytes, its content is made from its name instead. Pictures of assets, spare parts and employees
 * take another path: they are kept as text in the record's own base64 field and decoded when read.
 */
import { extname } from 'node:path';
import type { Factory } from '../factory';
import { picture } from '../factory/pictures';
import { label, nextId, pick, Row } from '../rows';
import { Area, Bytes, Call, done, find, Refused, Special, Upload } from '../store';

/** The files of a record, by the kind of record that uploads name: "wo", "request", "asset" … */
export const filesOf = ({ files }: Factory, kind: string, owner: unknown): Row[] =>
  files
    .filter((file) => file.kind === kind && String(file.owner) === String(owner))
    .map(({ id, name, ext, base64 }) => ({ id, name, ext, base64 }));

/**
 * Anything but an image gives an empty string, which upload relies on to fall back to the
 * thumbnail.
 */
const dataAddress = ({ type, content }: Upload) => (type.startsWith('image/') ? `data:${type};base64,${content.toString('base64')}` : '');

/** A page that a PDF viewer opens. */
export const pdf = (text: string) => {
  // Parentheses delimit a PDF string and a backslash escapes in it, so a name such as "Plan (2)"
  // is written as "Plan 2".
  const stream = `BT /F1 18 Tf 60 760 Td (${text.replace(/[()\\]/g, '')}) Tj ET`;
  // The order matters: an object's number is its place in this list plus one, and references such
  // as "4 0 R" count on it.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${stream.length} >>\nstream\n${stream}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  const body = objects.map((object, i) => `${i + 1} 0 obj\n${object}\nendobj\n`).join('');
  return new Bytes(Buffer.from(`%PDF-1.4\n${body}trailer\n<< /Root 1 0 R /Size ${objects.length + 1} >>\n%%EOF`), 'application/pdf');
};

/**
 * Both attachment paths share the same handlers and list, so a file uploaded through one can be
 * fetched or deleted through the other.
 */
export default (factory: Factory): Area => {
  const { files, assets, spareParts, people, workOrders, documents } = factory;

  const upload = (call: Call) => {
    // The body's "name" is the kind of record and its "id" the owner; the file's own name comes
    // from the upload.
    const { file, name: kind, id: owner, thumbnail_base64 = '' } = call.body;
    if (!(file instanceof Upload)) throw new Refused(400);
    const id = nextId(files, 'id');
    const base64 = dataAddress(file) || thumbnail_base64;
    const name = file.name.replaceAll(' ', '_'); // as the disks of some servers want it
    // The extension is stored without its dot: "my plan.pdf" gives the name "my_plan.pdf" and the
    // ext "pdf".
    files.push({ id, kind, owner, name, ext: extname(file.name).slice(1), base64, upload: file });
    return { data: done(call, { attachment_id: id, base64 }) };
  };
  const file = ({ args }: Call) => find({ rows: files, key: 'id', id: 'id' }, args[0]);
  const download = (call: Call) => {
    const { upload, name, ext } = file(call);
    // Uploaded bytes come first; without them, a row with ext "pdf" gets a generated page showing
    // its name, and other rows a picture.
    const { content, type }: Pick<Upload, 'content' | 'type'> = upload ?? (ext === 'pdf' ? pdf(name) : picture(name));
    return new Bytes(content, type);
  };
  const remove = (call: Call) => {
    // indexOf compares by identity, so the lookup must return the very row held in the list; an
    // index of -1 would make splice drop the last file.
    files.splice(files.indexOf(file(call)), 1);
    return { data: done(call) };
  };

  /** The picture of an asset, a spare part or an employee. */
  const pictures = (path: string, rows: Row[], prefix: string): Special => {
    // The prefix builds the field names: "asset_" looks in asset_code and asset_id.
    const record = ({ args }: Call) => find({ rows, key: `${prefix}code`, id: `${prefix}id` }, args[0]);
    return {
      [`GET ${path}/:id/picture`](call) {
        // A missing or malformed address leaves text undefined, and one without content leaves it
        // empty; both end in the 404 below.
        const [, type, text] = /^data:(.+?);base64,(.*)$/.exec(record(call).base64 ?? '') ?? [];
        if (!text) throw new Refused(404);
        return new Bytes(Buffer.from(text, 'base64'), type);
      },
      [`POST ${path}/:id/picture`](call) {
        if (!(call.body.file instanceof Upload)) throw new Refused(400);
        const base64 = dataAddress(call.body.file);
        record(call).base64 = base64;
        return {
          data: {
            base64_xs: base64,
            base64_bn: base64,
            base64_pic: base64,
            file_name: call.body.file.name,
            ext: extname(call.body.file.name).slice(1),
          },
        };
      },
    };
  };

  // Only non-empty text and numbers become table rows; nested lists, objects and values that start
  // with "<" are left out.
  const rows = (record: Row) =>
    Object.entries(record)
      .filter(([, value]) => ['string', 'number'].includes(typeof value) && value !== '' && !String(value).startsWith('<'))
      .map(([field, value]) => `<tr><td>${field}</td><td>${String(value).replace(/[<&]/g, '')}</td></tr>`);

  return {
    special: {
      'POST files/attachments': upload,
      'GET files/attachments/:id': download,
      'DELETE files/attachments/:id': remove,
      'POST customized_24069/24069_attachments': upload,
      'GET customized_24069/24069_attachments/:id': download,
      'DELETE customized_24069/24069_attachments/:id': remove,
      'GET files/tasks/:name'({ args }) {
        const { content, type } = picture(args[0]);
        return new Bytes(content, type);
      },
      'GET engineering/documents/:code/releases/:release': ({ args }) =>
        pdf(label(find({ rows: documents, key: 'document_code', id: 'document_id' }, args[0]), 'document_')),
      ...pictures('assets/register', assets, 'asset_'),
      ...pictures('stock/spare_parts', spareParts, 'sp_'),
      ...pictures('admin/employees', people, 'employee_'),
      'GET print/:document/:id'({ args: [document, id] }) {
        // Only a work order has its fields printed; other documents get the heading and an empty
        // table.
        const record = document === 'work_order' ? pick(workOrders, 'wo_id', id) : {};
        return {
          content: `<html><body><h1>${document.replace(/_/g, ' ')} ${id.replace(/[<&]/g, '')}</h1><table>${rows(record).join('')}</table></body></html>`,
        };
      },
    },
  };
};
