import type { ComponentChildren } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import { host } from '#/platform/host';
import css from './image.module.css';

interface ImageProps {
  /** An address of the web, a picture as text ("data:…"), or a file of the device ("/…"). */
  readonly src: string;
  /** In pixels: both sides, or width and height. */
  readonly size: number | readonly [width: number, height: number];
  readonly fit?: 'fill' | 'cover' | 'contain';
  readonly radius?: number;
  readonly round?: boolean;
  /** Stands there until the picture is, and when there is none; else the place is grey. */
  readonly before?: ComponentChildren;
  /** Stands there when the picture cannot be loaded; else the place stays empty. */
  readonly failed?: ComponentChildren;
  /** What it shows, where no text says it. */
  readonly label?: string;
}

/** A picture that the app doesn't bring itself: of the server, or of the user. */
export function Image({
  src,
  size,
  fit = 'fill',
  radius = 0,
  round,
  before,
  failed,
  label = '',
}: ImageProps) {
  const [width, height] = typeof size === 'number' ? [size, size] : size;
  const address = useAddress(src);
  const [fate, setFate] = useState<{ readonly of: string; readonly good: boolean }>();
  const known = fate?.of === address ? fate : undefined;
  return (
    <div class={css.image} style={{ width, height, borderRadius: round ? '50%' : radius }}>
      {!known && (before ?? <i class={css.grey} />)}
      {known?.good === false && failed}
      {address && known?.good !== false && (
        <img
          src={address}
          alt={label}
          style={{ objectFit: fit }}
          onLoad={() => setFate({ of: address, good: true })}
          onError={() => setFate({ of: address, good: false })}
        />
      )}
    </div>
  );
}

const isFile = (source: string) => /^\/./.test(source);

/** Under which address the page can show a picture: a file of the device has one until the signal. */
export async function addressOf(source: string, until: AbortSignal): Promise<string> {
  if (!isFile(source)) return source;
  const bytes = await host.readFile({ path: source }).catch(() => null);
  if (until.aborted) return '';
  // Without bytes the picture fails like any other.
  const address = URL.createObjectURL(new Blob(bytes ? [bytes as Uint8Array<ArrayBuffer>] : []));
  until.addEventListener('abort', () => URL.revokeObjectURL(address));
  return address;
}

function useAddress(src: string): string {
  const [file, setFile] = useState({ src: '', address: '' });
  useEffect(() => {
    if (!isFile(src)) return undefined;
    const end = new AbortController();
    void addressOf(src, end.signal).then((address) => {
      if (!end.signal.aborted) setFile({ src, address });
    });
    return () => end.abort();
  }, [src]);
  if (!isFile(src)) return src;
  return file.src === src ? file.address : '';
}
