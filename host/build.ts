import { build, type InlineConfig } from 'vite';

/**
 * Builds the app for production. Sets `NODE_ENV` because the build would otherwise take "development" from this
 * process.
 */
export async function buildApp(config: InlineConfig): Promise<void> {
  const { NODE_ENV: before = 'development' } = process.env;
  process.env.NODE_ENV = 'production';
  try {
    await build(config);
  } finally {
    process.env.NODE_ENV = before;
  }
}
