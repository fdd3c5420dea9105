import { utf8ToBytes } from '@noble/hashes/utils.js';
import { parseDer } from '#/base/crypto';
import { log } from '#/base/log';
import type { PageScope } from '#/navigation';
import { fromBase64 } from '#/platform/base64';
import { type BiometricAnswer, type BiometricPrompt, host } from '#/platform/host';
import { biometryErrorText } from '#/services/biometry';
import { user } from '#/services/user';
import { action, state } from '#/state';
import { knownAccounts } from '#/storage';
import { Button, Card, Column, Row, Text, toast } from '#/ui';

/** The value of `signed` before the first simulated sign-in. */
const NOTHING_SIGNED = { challengeId: '', expiresAt: '', payloadToSign: '', signature: '' };
const MINUTE_MS = 60_000;

/** Simulates the biometric sign-in on this device. It also does the part of the server, so it sends no requests. */
export class BiometricSimulation {
  @state accessor credentialId = '';
  @state accessor signed = NOTHING_SIGNED;
  private publicKey = '';

  constructor(readonly page: PageScope) {}

  @action async bind(): Promise<void> {
    const userId = await currentUserId();
    if (!userId) return toast('当前无登录用户，无法模拟绑定生物认证');
    const alias = `cred_app_test_${userId}`;
    const publicKey = await attempt('模拟绑定', '请验证身份以模拟绑定生物认证', async (prompt) => {
      await host.deleteKey({ alias });
      return host.createKey({ alias, prompt });
    });
    if (!publicKey) return;
    this.credentialId = alias;
    this.publicKey = publicKey;
    this.signed = NOTHING_SIGNED;
    toast('模拟生物认证绑定成功');
  }

  @action async signIn(): Promise<void> {
    const { credentialId: alias, publicKey } = this;
    if (!alias) return toast('请先模拟绑定生物认证');
    if (!(await currentUserId())) return toast('当前无登录用户，无法模拟生物认证登录');
    const now = Date.now();
    const [challengeId, expiresAt] = [String(now), String(now + MINUTE_MS)];
    const payload = [
      'purpose=biometric_login',
      `challengeId=${challengeId}`,
      `credentialId=${alias}`,
      'nonce=app-test',
      `expiresAt=${expiresAt}`,
    ].join('\n');
    const signature = await attempt('模拟登录', '请验证身份以模拟生物认证登录', (prompt) =>
      host.signWithKey({ alias, payload, prompt }),
    );
    if (!signature) return;
    this.signed = { challengeId, expiresAt, payloadToSign: payload, signature };
    toast((await isSigned(payload, signature, publicKey)) ? '模拟生物认证登录成功' : '模拟生物认证登录失败');
  }
}

async function currentUserId(): Promise<string | undefined> {
  return user.overview ? String(user.overview.uid) : (await knownAccounts.getCurrentAccount())?.user_id;
}

/**
 * Runs `job`, which asks for a fingerprint or a face, and returns its value. If the job returns no value, shows a toast
 * with the reason and returns undefined.
 */
async function attempt(
  what: string,
  title: string,
  job: (prompt: BiometricPrompt) => Promise<BiometricAnswer>,
): Promise<string | undefined> {
  try {
    const { fault, message, value } = await job({ title, cancel: '取消' });
    if (!fault && value) return value;
    toast(biometryErrorText(fault) || [`${what}失败`, message].filter(Boolean).join('：'));
  } catch (error) {
    toast(`${what}失败：${(error as Error).message}`);
  }
  return undefined;
}

/**
 * Checks a signature like the server does: ECDSA with P-256 and SHA-256. The key is in PEM format, the signature in DER
 * format.
 */
async function isSigned(payload: string, signature: string, pem: string): Promise<boolean> {
  try {
    const { p256 } = await import('@noble/curves/nist.js');
    const [, point] = parseDer(parseDer(fromBase64(pem.replace(/-----[^-]+-----|\s/g, '')))[0]);
    const key = point!.subarray(1); // the first byte isn't part of the key: it counts unused bits
    return p256.verify(fromBase64(signature), utf8ToBytes(payload), key, { format: 'der', lowS: false });
  } catch (error) {
    log(error, 'error');
    return false;
  }
}

export const BiometricSimulationPanel = ({ of: simulation }: { readonly of: BiometricSimulation }) => (
  <Card title="生物认证模拟">
    <Column gap={10}>
      <Row gap={10}>
        <Button wide onTap={() => simulation.bind()}>
          绑定
        </Button>
        <Button wide variant="outline" onTap={() => simulation.signIn()}>
          登录
        </Button>
      </Row>
      {Object.entries({ credentialId: simulation.credentialId, ...simulation.signed }).map(
        ([name, value]) => (
          <Text key={name} size={13}>
            {name}：{value || '未生成'}
          </Text>
        ),
      )}
    </Column>
  </Card>
);
