import { prepareZXingModule, readBarcodes, type ReadResult } from 'zxing-wasm/reader';

// Reads QR codes. This file runs in a worker, because old web views forbid WebAssembly in the page, and because the page
// would stand still meanwhile.

/** The worker's reply to a picture. `text` is undefined if the picture contains no QR code. */
export type CodeReply = { readonly text?: string } | { readonly error: string };

// The name of the worker is the address of the package's program. By default, the package loads it from the internet.
prepareZXingModule({ overrides: { locateFile: () => self.name } });

addEventListener('message', async ({ data }: MessageEvent<ImageBitmap>) => {
  const reply: CodeReply = await read(data).then(
    (text) => ({ text }),
    (error: unknown) => ({ error: String(error) }),
  );
  postMessage(reply);
});

async function read(picture: ImageBitmap): Promise<string | undefined> {
  const { width, height } = picture;
  const canvas = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!;
  canvas.drawImage(picture, 0, 0);
  picture.close();
  const [code] = await readBarcodes(canvas.getImageData(0, 0, width, height), {
    formats: ['QRCode'],
    maxNumberOfSymbols: 1,
    textMode: 'Plain', // by default, a text with control characters contains names such as "<HT>" instead
  });
  return code && textOf(code);
}

/**
 * Few codes name their encoding, so the package guesses it. It doesn't know GBK, which older Chinese programs write. In
 * this encoding, all common characters consist of two bytes above 0xA0. In Japanese texts, some bytes are lower. In
 * European texts such as "müller", single bytes are above 0xA0.
 */
function textOf({ bytes, hasECI, text }: ReadResult): string {
  const isUtf8 = !new TextDecoder().decode(bytes).includes('\ufffd');
  const isGbk = !hasECI && !isUtf8 && /^([^\x80-\xff]|[\xa1-\xff]{2})*$/.test(String.fromCharCode(...bytes));
  return isGbk ? new TextDecoder('gb18030').decode(bytes) : text;
}
