/*
 * Pins down how fields are written into form bodies and query strings. The multipart body is read
 * back with the platform's own parser, so its raw text isn't compared.
 */
import { expect, test } from 'vitest';
import { encodeMultipart, encodeQuery } from './multipart';

test('`encodeMultipart()` writes each kind of value as the server expects it, and leaves files unchanged', async () => {
  // A line break, a zero and a byte that isn't valid UTF-8: handling the file as text could change
  // them.
  const bytes = Uint8Array.of(13, 10, 0, 255);
  const form = encodeMultipart(
    {
      a: 'x\ny',
      none: null,
      left: undefined,
      list: ['b.cn', 2],
      jl: [{ zt: 1 }],
      map: { in: true },
      sfz: { name: '图.png', bytes },
    },
    'edge',
  );
  const headers = { 'content-type': 'multipart/form-data; boundary=edge' };
  const parts = [...(await new Response(form as BodyInit, { headers }).formData())];
  // The file is the last field, so `pop()` leaves only the text parts for the next comparison.
  const file = parts.pop()![1] as File;
  expect(parts).toEqual([
    ['a', 'x\ny'],
    ['none', ''],
    ['list', 'b.cn'],
    ['list', '2'],
    ['jl[0][zt]', '1'],
    ['map[in]', 'true'],
  ]);
  expect([file.name, file.type, new Uint8Array(await file.arrayBuffer())]).toEqual([
    '图.png',
    'application/octet-stream',
    bytes,
  ]);
});

test('`encodeQuery()` sorts the fields by name, and leaves out lists and empty values', () => {
  expect(encodeQuery({ b: 2, a: "x y·(1)*'~", list: ['q'], none: null, left: undefined })).toBe(
    "a=x+y%C2%B7(1)*'~&b=2",
  );
});
