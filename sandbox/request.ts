import type { IncomingMessage } from 'node:http';
import type { Form } from './reply';

export interface Arrived {
  readonly path: string;
  /** As it was sent, before anything is decrypted. */
  readonly fields: Form;
}

/** Reads the fields of a query or of a form; a file stands there by its name. */
export async function read(request: IncomingMessage): Promise<Arrived> {
  const { pathname, searchParams } = new URL(request.url ?? '', 'http://sandbox');
  const path = pathname.slice(1);
  if (request.method === 'GET') return { path, fields: Object.fromEntries(searchParams) };

  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part as Buffer);
  const headers = { 'content-type': request.headers['content-type'] ?? '' };
  const form = await new Response(Buffer.concat(parts), { headers }).formData();
  const fields = [...form].map(([name, value]) => [name, typeof value === 'string' ? value : value.name]);
  return { path, fields: Object.fromEntries(fields) as Form };
}
