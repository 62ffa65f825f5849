import { Injectable, inject } from '@angular/core';
import { FileOpener } from '@capacitor-community/file-opener';
import { CapacitorHttp } from '@capacitor/core';
import { Filesystem } from '@capacitor/filesystem';
import { DOCUMENTS } from './cache.service';
import { DeviceUtil } from './device-util';
import { GeneralDataService } from './general-data.service';
import { Messages } from './messages';

/** Downloads documents and shows them in the device's own viewer. A browser has none: nothing happens there. */
@Injectable({ providedIn: 'root' })
export class PdfService {
  private readonly device = inject(DeviceUtil);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  openOrderInvoice(orderId: string): void {
    this.openFromOrganisation('OrderInvoiceProxy', 'OrderInvoice.pdf', { orderId, sessionId: this.token });
  }

  openPod(podId: string): void {
    this.openFromOrganisation('ProofOfDeliveryProxy', 'POD.pdf', { podId, sessionId: this.token });
  }

  /** A proof of delivery that is kept as a file. */
  openAwsPod(address: string): void {
    void this.openFile(address, 'POD.pdf', 'GET');
  }

  openStatement(statementId: string): void {
    this.openFromOrganisation('CustomerStatementProxy', 'Statement.pdf', { statementId, sessionId: this.token });
  }

  openJobReport(
    reportId: string,
    templateId: string,
    isCustom: boolean,
    suppressLotLineItems: boolean,
    suppressServiceLineItems: boolean,
  ): void {
    const logoId = this.generalData.getLogoAttachmentId();
    this.openFromOrganisation('JobReportProxy', 'JobReport.pdf', {
      reportId,
      sessionId: this.token,
      templateId,
      isCustom: String(!!isCustom),
      websiteId: this.generalData.getWebsite().Id,
      logo: logoId ? `${this.generalData.getFullSiteUrl()}/servlet/servlet.FileDownload?file=${logoId}` : '',
      suppressLotLineItems: String(!!suppressLotLineItems),
      suppressServiceLineItems: String(!!suppressServiceLineItems),
    });
  }

  openJobDocument(address: string): void {
    const name = address.split('?')[0].split('/').at(-1)!;
    void this.openFile(address, name.replaceAll('%', '_'), 'GET');
  }

  openSpecSheet(address: string): void {
    void this.openFile(address, 'SpecSheet.pdf', 'GET');
  }

  private get token(): string {
    return this.generalData.getAccessToken();
  }

  /** The organisation's document services take the user's token in the address, which therefore is never logged. */
  private openFromOrganisation(service: string, fileName: string, query: Record<string, string>): void {
    const address = `${this.generalData.getFullSiteUrl()}/services/apexrest/${service}`;
    void this.openFile(`${address}?${new URLSearchParams(query)}`, fileName, 'POST');
  }

  private async openFile(url: string, fileName: string, method: 'GET' | 'POST'): Promise<void> {
    if (this.device.isBrowser()) return;
    let file: { filePath: string; contentType: string };
    try {
      file = await this.messages.whileLoading('Loading…', () => download(url, fileName, method));
    } catch {
      await this.messages.alert({ message: 'The document could not be downloaded. Please try again later.' });
      return;
    }
    try {
      await FileOpener.open(file);
    } catch {
      await this.messages.alert({ message: 'Unsupported file type.' });
    }
  }
}

async function download(url: string, fileName: string, method: string) {
  const { status, data, headers } = await CapacitorHttp.request({ url, method, responseType: 'blob' });
  if (status !== 200 || !data) throw new Error(`A document came with status ${status}`);
  const { directory, path } = DOCUMENTS;
  const { uri } = await Filesystem.writeFile({ directory, path: `${path}/${fileName}`, data, recursive: true });
  const type = Object.entries(headers).find(([name]) => name.toLowerCase() === 'content-type');
  return { filePath: uri, contentType: type?.[1].split(';')[0] ?? 'application/pdf' };
}
