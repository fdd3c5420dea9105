import type { IncomingMessage } from 'node:http';
import type { Form } from './reply';

/** An invalid request, which only a bug in the app can cause. The message tells the developer what is wrong. */
export class BadRequest extends Error {}

/**
 * Reads the fields of a query or a form, without decrypting them. A file becomes two fields: `<field>` contains its
 * name, `<field>.size` its size.
 */
export async function parseForm(request: IncomingMessage, query: URLSearchParams): Promise<Form> {
  if (request.method === 'GET') return Object.fromEntries(query);

  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part as Buffer);
  const headers = { 'content-type': request.headers['content-type'] ?? '' };
  try {
    const form = await new Response(Buffer.concat(parts), { headers }).formData();
    const fields = [...form].flatMap(([name, value]) =>
      typeof value === 'string'
        ? [[name, value]]
        : [
            [name, value.name],
            [`${name}.size`, String(value.size)],
          ],
    );
    return Object.fromEntries(fields) as Form;
  } catch {
    throw new BadRequest('the body is no form');
  }
}
