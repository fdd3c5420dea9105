/** Returns a PNG that shows the text `characters`, like the captcha pictures of the server. */
export async function drawn(characters: string): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(200, 88);
  const pen = canvas.getContext('2d')!;
  pen.fillStyle = 'white';
  pen.fillRect(0, 0, 200, 88);
  pen.fillStyle = 'black';
  pen.font = 'italic 56px serif';
  pen.fillText(characters, 36, 62);
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
}
