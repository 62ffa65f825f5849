import { Injectable, inject } from '@angular/core';
import { FileOpener } from '@capacitor-community/file-opener';
import { CapacitorHttp } from '@capacitor/core';
import { Filesystem } from '@capacitor/filesystem';
import { fileAddress } from '../models/file-address';
import { BackendClient, BackendError } from './backend-client';
import { DOCUMENTS } from './cache.service';
import { DeviceUtil } from './device-util';
import { GeneralDataService } from './general-data.service';
import { Messages } from './messages';
import { openWebAddress } from './web-address';
import { longDeviceTimeout } from './request-time';

interface LoadedFile {
  filePath: string;
  contentType: string;
}

/**
 * Downloads documents and shows them in the device's own viewer. A browser opens what has an address of its own; the
 * organisation's documents, whose address would hold the user's token, it leaves to the installed app.
 */
@Injectable({ providedIn: 'root' })
export class PdfService {
  private readonly backend = inject(BackendClient);
  private readonly device = inject(DeviceUtil);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  openOrderInvoice(orderId: string): void {
    this.openFromOrganisation('OrderInvoiceProxy', 'OrderInvoice.pdf', { orderId });
  }

  openPod(podId: string): void {
    this.openFromOrganisation('ProofOfDeliveryProxy', 'POD.pdf', { podId });
  }

  /** A proof of delivery that is kept as a file. */
  openAwsPod(address: string): void {
    this.openFromAddress(address, 'POD.pdf');
  }

  openStatement(statementId: string): void {
    this.openFromOrganisation('CustomerStatementProxy', 'Statement.pdf', { statementId });
  }

  openJobReport(
    reportId: string,
    templateId: string,
    isCustom: boolean,
    suppressLotLineItems: boolean,
    suppressServiceLineItems: boolean,
  ): void {
    const logoId = this.generalData.getLogoAttachmentId();
    this.openFromOrganisation(
      'JobReportProxy',
      'JobReport.pdf',
      { reportId },
      {
        templateId,
        isCustom: String(!!isCustom),
        websiteId: this.generalData.getWebsite().Id,
        logo: logoId ? fileAddress(this.generalData.getFullSiteUrl(), logoId) : '',
        suppressLotLineItems: String(!!suppressLotLineItems),
        suppressServiceLineItems: String(!!suppressServiceLineItems),
      },
    );
  }

  openJobDocument(address: string): void {
    const name = address.split('?')[0].split('/').at(-1)!;
    this.openFromAddress(address, name.replaceAll('%', '_'));
  }

  openSpecSheet(address: string): void {
    this.openFromAddress(address, 'SpecSheet.pdf');
  }

  private openFromAddress(address: string, fileName: string): void {
    if (this.device.isBrowser()) void openWebAddress(address);
    else void this.openFile(() => download(address, fileName, 'GET'));
  }

  /** The organisation's document services take the user's token in the address, which therefore is never logged. */
  private openFromOrganisation(
    service: string,
    fileName: string,
    id: Record<string, string>,
    options: Record<string, string> = {},
  ): void {
    const ask = (sessionId: string) => {
      const query = new URLSearchParams({ ...id, sessionId, ...options });
      return download(`${this.generalData.getFullSiteUrl()}/services/apexrest/${service}?${query}`, fileName, 'POST');
    };
    void this.openFile(async () => {
      const token = this.generalData.getAccessToken();
      try {
        return await ask(token);
      } catch (error) {
        if (!(error instanceof BackendError && error.status === 401)) throw error;
        await this.backend.renewSession(token);
        return ask(this.generalData.getAccessToken());
      }
    });
  }

  private async openFile(load: () => Promise<LoadedFile>): Promise<void> {
    if (this.device.isBrowser()) {
      await this.messages.toast({ message: 'This document opens in the installed app only.' });
      return;
    }
    let file: LoadedFile;
    try {
      file = await this.messages.whileLoading('Loading…', load);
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

async function download(url: string, fileName: string, method: string): Promise<LoadedFile> {
  const { status, data, headers } = await CapacitorHttp.request({
    url,
    method,
    responseType: 'blob',
    ...longDeviceTimeout,
  });
  if (status !== 200 || !data) throw new BackendError(status, '');
  const { directory, path } = DOCUMENTS;
  const { uri } = await Filesystem.writeFile({ directory, path: `${path}/${fileName}`, data, recursive: true });
  const type = Object.entries(headers).find(([name]) => name.toLowerCase() === 'content-type');
  return { filePath: uri, contentType: type?.[1].split(';')[0] ?? 'application/pdf' };
}
