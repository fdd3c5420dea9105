import type { IncomingMessage } from 'node:http';
import type { Form } from './reply';

/** A request that no app of ours can have sent: the text says to the developer what is wrong with it. */
export class BadRequest extends Error {}

/** The fields of a query or of a form, before anything is decrypted; a file stands there by its name and its size. */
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
