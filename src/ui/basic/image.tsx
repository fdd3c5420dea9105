import type { ComponentChildren } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import { host, type PickedFile } from '#/platform/host';
import css from './image.module.css';

/** An address of the web, a picture as text ("data:…"), a file of the device ("/…"), or one that was picked. */
export type ImageSource = string | PickedFile;

interface ImageProps {
  readonly src: ImageSource;
  /** In pixels: both sides, or width and height. A `full` one fills what it stands in. */
  readonly size: number | readonly [width: number, height: number] | 'full';
  readonly fit?: 'fill' | 'cover' | 'contain';
  readonly radius?: number;
  readonly round?: boolean;
  /** Stands there until the picture is, and when there is none; else the place is grey. */
  readonly placeholder?: ComponentChildren;
  /** Stands there when the picture cannot be loaded; else the place stays empty. */
  readonly fallback?: ComponentChildren;
  /** What it shows, where no text says it. */
  readonly label?: string;
}

/** So often, and at first so soon, a picture of the web comes again that nothing stands in for: a bad line may have lost it. */
const RETRIES = 4;
const RETRY_MS = 2000;

/** A picture that the app doesn't bring itself: of the server, or of the user. */
export function Image({
  src,
  size,
  fit = 'fill',
  radius = 0,
  round,
  placeholder,
  fallback,
  label = '',
}: ImageProps) {
  const side = size === 'full' ? '100%' : size;
  const [width, height] = typeof side === 'object' ? side : [side, side];
  const address = useAddress(src);
  const [fate, setFate] = useState<{
    readonly of: string;
    readonly good?: boolean;
    readonly failures: number;
  }>();
  const { good, failures = 0 } = fate?.of === address ? fate : {};
  useEffect(() => {
    if (good !== false || fallback || failures > RETRIES || !/^https?:/.test(address)) return undefined;
    const again = setTimeout(() => setFate({ of: address, failures }), RETRY_MS * 2 ** (failures - 1));
    return () => clearTimeout(again);
  }, [fate, address]);
  return (
    <div class={css.image} style={{ width, height, borderRadius: round ? '50%' : radius }}>
      {good === undefined && (placeholder ?? <i class={css.grey} />)}
      {good === false && fallback}
      {address && good !== false && (
        <img
          src={address}
          alt={label}
          style={{ objectFit: fit }}
          onLoad={() => setFate({ of: address, good: true, failures })}
          onError={() => setFate({ of: address, good: false, failures: failures + 1 })}
        />
      )}
    </div>
  );
}

const isFile = (source: ImageSource) => typeof source !== 'string' || /^\/./.test(source);

/** Under which address the page can show a picture: a file has one until the signal. */
export async function imageUrl(source: ImageSource, signal: AbortSignal): Promise<string> {
  if (typeof source === 'string' && !isFile(source)) return source;
  const bytes =
    typeof source === 'string' ? await host.readFile({ path: source }).catch(() => null) : source.bytes;
  if (signal.aborted) return '';
  // Without bytes the picture fails like any other.
  const address = URL.createObjectURL(new Blob(bytes ? [bytes as Uint8Array<ArrayBuffer>] : []));
  signal.addEventListener('abort', () => URL.revokeObjectURL(address));
  return address;
}

function useAddress(src: ImageSource): string {
  const [file, setFile] = useState<{ readonly src: ImageSource; readonly address: string }>({
    src: '',
    address: '',
  });
  useEffect(() => {
    if (!isFile(src)) return undefined;
    const end = new AbortController();
    void imageUrl(src, end.signal).then((address) => {
      if (!end.signal.aborted) setFile({ src, address });
    });
    return () => end.abort();
  }, [src]);
  if (typeof src === 'string' && !isFile(src)) return src;
  return file.src === src ? file.address : '';
}
