interface Window {
  /** The size in dp. */
  readonly size: number;
  /**
   * The visible part of the picture: a square. `from` is the position of its left edge and also of its upper edge,
   * `width` is its size.
   */
  readonly from: number;
  readonly width: number;
}

/**
 * Converts one of the project's SVG pictures to an Android vector drawable. Supports only `<circle>` and `<path>` with
 * a fill or a stroke.
 */
export function drawable(svg: string, { size, from, width }: Window): string {
  const shapes = [...svg.matchAll(/<(circle|path) ([^>]*)\/>/g)].map(([, shape, text]) => {
    const given = Object.fromEntries(
      [...text!.matchAll(/([\w-]+)="([^"]*)"/g)].map(([, name, value]) => [name, value]),
    );
    const outline =
      shape === 'circle' ? circle(Number(given.cx), Number(given.cy), Number(given.r)) : given.d;
    const paint = given.stroke
      ? `android:strokeColor="${given.stroke}" android:strokeWidth="${given['stroke-width']}" android:strokeLineCap="round" android:strokeLineJoin="round"`
      : `android:fillColor="${given.fill}"`;
    return `<path android:pathData="${outline}" ${paint}/>`;
  });
  return `<vector xmlns:android="http://schemas.android.com/apk/res/android" android:width="${size}dp" android:height="${size}dp" android:viewportWidth="${width}" android:viewportHeight="${width}">
<group android:translateX="${-from}" android:translateY="${-from}">${shapes.join('\n')}</group>
</vector>`;
}

const circle = (x: number, y: number, r: number) =>
  `M${x - r},${y}a${r},${r},0,1,0,${2 * r},0a${r},${r},0,1,0,${-2 * r},0z`;

/** Returns the background colour of a logo, and the logo without its background. The background is the first circle. */
export function groundOf(logo: string): { readonly colour: string; readonly mark: string } {
  const ground = /<circle [^>]*fill="([^"]*)"\/>/.exec(logo)!;
  return { colour: ground[1]!, mark: logo.replace(ground[0], '') };
}
