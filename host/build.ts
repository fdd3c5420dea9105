import { build, type InlineConfig } from 'vite';

/** Builds the app as it is shipped. The way in which this program is run would else make it one for developers. */
export async function buildApp(config: InlineConfig): Promise<void> {
  const { NODE_ENV: before = 'development' } = process.env;
  process.env.NODE_ENV = 'production';
  try {
    await build(config);
  } finally {
    process.env.NODE_ENV = before;
  }
}
