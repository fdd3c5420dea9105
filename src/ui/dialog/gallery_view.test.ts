import { expect, test } from 'vitest';
import { isImageSource } from './image_viewer';

test.each([
  ['https://a.example/1.png?size=2#top', true],
  [' /files/票据.JPG ', true],
  ['https://a.example/paper.pdf', false],
  ['https://a.example/paper.pdf?like=1.png', false],
  ['data:image/png;base64,AAAA.png', false],
  ['picture.', false],
  ['', false],
])('isImageSource(%j) returns %s', (source, expected) => expect(isImageSource(source)).toBe(expected));
